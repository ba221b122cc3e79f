-- The screens that scripts show in place of the game's own: each is a function with the name of its state, or the
-- number that YVK_OPEN_UI asks for.

ModeRow = {"landscape SceneObject", "mode_icon Picture", "name_text Text", "note_text Text", "new_gob SceneObject",
           "lock_icon Picture", "enter_button Button"}

local function draw_mode(row, mode)
    row.landscape:ShowPainting(mode.landscape)
    row.mode_icon:SetIcon(mode.icon)
    row.name_text:SetValue(mode.name)
    row.note_text:SetValue(mode.note)
    row.new_gob:SetActive(mode.is_new)
    row.lock_icon:SetActive(not mode.is_open)
    row.enter_button:SetInteractable(mode.is_open)
    row.enter_button:Listen(function() EnterMode(mode.id) end)
end

-- All modes, by whom one fights with.
function YVK.screens.GAME_STATE_MODES()
    local page = View("ModesPage", {"back_button Button", "title_text Text", "alone ModeRow[]", "together ModeRow[]",
                                    "against ModeRow[]"})
    page.title_text:SetValue(TextOf("HALL_ALL_MODES"))
    page.back_button:Listen(function() Raise("YVK_STATE_BACK", "") end)
    local function list()
        local columns = {alone = {}, together = {}, against = {}}
        local names = {"alone", "together", "against"}
        for _, mode in ipairs(HallModes()) do table.insert(columns[names[mode.kind + 1]], mode) end
        for name, modes in pairs(columns) do page[name]:Show(modes, draw_mode) end
    end
    list()
    page:Hear("STORY_REFRESH_DATA", "", list)  -- also told at midnight, when some begin anew
end

YVK.YVKGameBridge.CloseAllUI = CloseAllViews
