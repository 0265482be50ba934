import type { UsageScreen } from '@shared/usage/screens';

/** The sections of the settings, each with the screen that it counts as. */
export const SETTINGS_SECTION_SCREENS = {
  overview: 'settings',
  ai: 'settings_ai',
  profile: 'account',
  notifications: 'settings_notifications',
  appearance: 'settings_appearance',
  language: 'settings_language',
  units: 'settings_language',
  sync: 'settings_sync',
  features: 'settings_features',
  keyboard: 'settings_keyboard',
  rules: 'settings_automation_rules',
  'alert-rules': 'alert_rules',
  about: 'settings_about',
  'custom-fields': 'custom_fields',
} as const satisfies Record<string, UsageScreen>;

export type SettingsSection = keyof typeof SETTINGS_SECTION_SCREENS;
export const SETTINGS_SECTIONS = Object.keys(
  SETTINGS_SECTION_SCREENS,
) as readonly SettingsSection[];

/** The section that a settings tab shows for its `section` param. */
export const settingsSectionOf = (param = 'overview'): SettingsSection =>
  SETTINGS_SECTIONS.find((section) => section === param) ?? 'appearance';
