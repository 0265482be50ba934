export const SETTINGS_SECTIONS = [
  'overview',
  'ai',
  'appearance',
  'language',
  'units',
  'notifications',
  'sync',
  'features',
  'keyboard',
  'profile',
  'rules',
  'alert-rules',
  'about',
  'custom-fields',
] as const;

export type SettingsSection = (typeof SETTINGS_SECTIONS)[number];

/** The section that a settings tab shows for its `section` param. */
export const settingsSectionOf = (param = 'overview'): SettingsSection =>
  SETTINGS_SECTIONS.find((section) => section === param) ?? 'appearance';
