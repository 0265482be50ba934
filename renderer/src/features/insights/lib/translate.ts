import type { TFunction } from 'i18next';
import { signed } from './pack-format';

export const PACK_TEXTS = 'clients.insightsPack';

/** Takes keys relative to the pack's texts. */
export type Translate = TFunction<'translation', typeof PACK_TEXTS>;

/** Names a code of the server. A code that is newer than this application shows as it is. */
export const codeName = (t: Translate, group: string, code: string): string =>
  t(`${group}.${code}`, { defaultValue: code });

const categoryNames = (t: Translate, categories: readonly string[]): string =>
  categories.map((category) => codeName(t, 'erholung.category', category)).join(', ');

/** The notice for figures that need categories which the client has not shared. */
export const consentTexts = (t: Translate, missing: readonly string[]) => ({
  title: t('consent.vitalsTitle'),
  description:
    missing.length > 0
      ? t('consent.vitalsDesc', { categories: categoryNames(t, missing) })
      : t('consent.unnamedDesc'),
});

/** +6 points */
export const signedPoints = (change: number, t: Translate): string =>
  t('riverezu.points', { value: signed(change, 0), count: Math.round(Math.abs(change)) });

export function isoWeekdayLabel(key: number | string, t: Translate): string {
  return codeName(t, 'weekday', String(key));
}
