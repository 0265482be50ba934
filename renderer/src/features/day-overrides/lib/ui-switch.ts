/** Shows or hides every screen that edits a day override. */
export const DAY_OVERRIDES_UI_ENABLED = true;
