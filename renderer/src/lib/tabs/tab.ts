import type { TabDescriptor } from '@shared/bridge/members/tabs';
import type { ParseKeys } from 'i18next';
import { i18n } from '@/i18n';
import type { IconName } from '@/styles/icon-names';
import type { TabType } from './tab-types';

/** Restored params may come from an older build: a page must cope with a missing one. */
export type TabParams = Readonly<Record<string, string>>;

/** What an opener passes to `openTab`. */
export interface TabRequest {
  /** One screen keeps one id: opening it again activates the existing tab. */
  readonly id: string;
  readonly type: TabType;
  readonly params: TabParams;
  readonly title: string;
  /** Makes the title follow a language switch. Tabs named after a person or a plan have none. */
  readonly titleKey?: ParseKeys | undefined;
  readonly icon?: IconName | undefined;
}

export interface Tab extends TabRequest {
  readonly dirty: boolean;
  readonly pinned: boolean;
}

/**
 * Another build may have written names that this one doesn't know. They are kept, because every
 * reader has a fallback: the placeholder page, the plain title, the icon of the type.
 */
export const adoptTab = ({ id, type, params, title, titleKey, icon }: TabDescriptor) =>
  ({ id, type, params, title, titleKey, icon }) as TabRequest;

/** Call it under `useTranslation`, so that a language switch renders it again. */
export const tabLabel = ({ title, titleKey }: TabRequest): string =>
  titleKey ? i18n.t(titleKey, { defaultValue: title }) : title;
