/*
 * Builds the requests that open tabs. Opening an id again activates the existing tab, so each
 * builder derives the id from what the tab shows: its type, its settings section or its record.
 * Screens carry a title key besides the translated title, while tabs named after a record carry
 * only the title.
 */
import type { ParseKeys } from 'i18next';
import { i18n } from '@/i18n';
import type { SettingsSection } from './settings-sections';
import type { TabParams, TabRequest } from './tab';
import type { TabType } from './tab-types';

/** A screen that exists once per window: its type is its id. */
export const screenTab = (
  type: TabType,
  titleKey: ParseKeys,
  params: TabParams = {},
): TabRequest => ({ id: type, type, params, title: i18n.t(titleKey), titleKey });

/**
 * The id stands after the spread and so replaces the plain `settings` one, which gives each
 * section its own tab. `section` likewise wins over one in `params`.
 */
export const settingsTab = (
  section: SettingsSection,
  titleKey: ParseKeys,
  params: TabParams = {},
): TabRequest => ({
  ...screenTab('settings', titleKey, { ...params, section }),
  id: `settings-${section}`,
});

export const clientTab = (clientId: string, name: string): TabRequest => ({
  id: `client-${clientId}`,
  type: 'client-detail',
  params: { clientId },
  title: name,
});

export const contractTab = (id: string, title: string): TabRequest => ({
  id: `contract-${id}`,
  type: 'contract-detail',
  params: { id },
  title,
});

export const workoutSessionTab = (
  sessionId: string,
  clientId: string,
  title: string,
): TabRequest => ({
  id: `workout-session-${sessionId}`,
  type: 'workout-session',
  title,
  params: { sessionId, clientId },
});
