/**
 * What the walk over the controls still finds. Nothing is added here: a line goes once its cause is
 * mended, and the walk fails until it does.
 */
export const UNMENDED: readonly string[] = [
  'trainer, de, server is slow, chat-conversation: button "Klient öffnen" leaves the focus nowhere',
  'trainer, de, server is slow, chat-conversation: button "Satzvideo öffnen" Escape gives the focus to nothing',
  'trainer, de, server is slow, chat-conversation: button "🔥" leaves the focus nowhere',
  'trainer, en, server answers, notifications: button "Fokuswert fehltFocus metricVon Konstantin Möller f" leaves the focus nowhere',
  'trainer, en, server answers, notifications: button "Mark all as read" leaves the focus nowhere',
  'trainer, en, server answers, nutrition-template: button "Frühstück0 foods" leaves the focus nowhere',
  'trainer, en, server answers, nutrition-template: button "Use 0 kcal" leaves the focus nowhere',
  'trainer, en, server answers, nutrition-template: number "Age" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Calories" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Protein" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Quantity of Hähnchenbrust, roh" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Quantity of Olivenöl" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Weight" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: number "Weight" adds to the number: 0 becomes 0',
  'trainer, en, server answers, nutrition-template: text "Description" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: text "Name of the meal" Escape keeps what was typed',
  'trainer, en, server answers, nutrition-template: text "Name" Enter leaves the focus nowhere',
  'trainer, en, server answers, nutrition-template: text "Name" Escape keeps what was typed',
  'trainer, en, server answers, task-board: button "Comment" leaves the focus nowhere',
  'trainer, en, server answers, task-board: number "Kosten in Euro" Escape keeps what was typed',
  'trainer, en, server answers, task-board: text "Ansprechperson" Escape keeps what was typed',
  'trainer, en, server answers, task-board: text "Search the team" Escape keeps what was typed',
  'trainer, en, server answers, task-board: text "Search" Escape keeps what was typed',
  'trainer, en, server answers, task-board: text "Title of a new task" Escape keeps what was typed',
];
