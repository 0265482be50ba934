/*
 * Names the row types of the course tables and picks the text to show from them. Titles,
 * descriptions and contents all take the same path: the English translation if it is wanted and
 * present, otherwise the stored German text, otherwise an empty string. The levels are derived
 * from a constant object, so the type follows its keys.
 */
import { asRecord, isText } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import type { Language } from '@shared/text/language';

export type KBCategoryRow = TableRow<'kb_categories'>;
export type KBCourseRow = TableRow<'kb_courses'>;
export type KBModuleRow = TableRow<'kb_modules'>;
export type KBLessonRow = TableRow<'kb_lessons'>;
export type KBLanguage = Language;

/** What the rows of all four levels share. */
export type KBRow = Pick<KBModuleRow, 'id' | 'title' | 'j_title_i18n' | 'sort_order'>;

/**
 * The keys are the levels themselves. A new one also needs entries in the lookup tables that are
 * indexed by level.
 */
export const KB_ITEMS = {
  categories: 'Category',
  courses: 'Course',
  modules: 'Module',
  lessons: 'Lesson',
} as const;
export type KBLevel = keyof typeof KB_ITEMS;

/** What is shown in place of the stored text, which is the German one. */
export function kbTranslation(translations: unknown, lang: KBLanguage): string | null {
  // Only `en` is taken out; a German entry among the translations is ignored, because the stored
  // column is the German text.
  const { en } = asRecord(jsonValue(translations));
  // Blank English text counts as missing, so the reader sees German instead of an empty heading.
  // The text is returned untrimmed.
  return lang === 'en' && isText(en) && en.trim() ? en : null;
}

/**
 * Takes null from `kbTranslation` as the sign to fall back. The last step lets callers render a
 * row without any text.
 */
const localized = (
  stored: string | null | undefined,
  translations: unknown,
  lang: KBLanguage,
): string => kbTranslation(translations, lang) ?? stored ?? '';

export const kbTitle = (row: KBRow, lang: KBLanguage) =>
  localized(row.title, row.j_title_i18n, lang);

/**
 * Limited to categories and courses; the shared `KBRow` has no description.
 */
export const kbDescription = (row: KBCategoryRow | KBCourseRow, lang: KBLanguage) =>
  localized(row.description, row.j_description_i18n, lang);

export const kbContent = (row: KBLessonRow, lang: KBLanguage) =>
  localized(row.content_markdown, row.j_content_i18n, lang);
