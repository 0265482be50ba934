import { isOneOf, isRecord, isText, type UnknownRecord } from '../core/guards';
import { jsonValue } from '../core/json-column';
import { finiteOrNull } from '../core/numbers';
import { ownEntry } from '../core/own-entry';

/*
 * The questionnaire format, shared with the clients' app and the public form. Any object may carry
 * keys that are not declared here: edit by spreading, never by listing fields.
 */

export const CONTENT_BLOCK_TYPES = [
  'content_text',
  'content_image',
  'content_video',
  'content_pdf',
] as const;
export const CHOICE_TYPES = ['radio', 'checkbox', 'dropdown', 'autocomplete'] as const;
export const NUMERIC_TYPES = ['number', 'rating', 'slider'] as const;
export const QUESTION_TYPES = [
  'text',
  'textarea',
  'richtext',
  'email',
  'url',
  'date',
  ...CHOICE_TYPES,
  ...NUMERIC_TYPES,
  'switch',
  'file',
  'html',
  ...CONTENT_BLOCK_TYPES,
] as const;
export const VALIDATOR_TYPES = ['required', 'email', 'custom', 'min', 'max', 'step'] as const;

export type QuestionType = (typeof QUESTION_TYPES)[number];

export interface Choice {
  /** What is stored as the answer; only the text may change freely. */
  readonly value: string | number;
  readonly text: string;
}

export interface ValidatorRef {
  readonly type: (typeof VALIDATOR_TYPES)[number];
  readonly params?: unknown;
}

export interface ContentBlockMetadata {
  readonly text?: string;
  readonly mediaItemId?: string;
  readonly mediaUrl?: string;
  readonly storagePath?: string;
  readonly fileName?: string;
  readonly mimeType?: string;
  readonly caption?: string;
  readonly posterUrl?: string;
  readonly posterMediaItemId?: string;
  /** Older names of the two above: read, never written. */
  readonly thumbnailUrl?: string;
  readonly thumbnailMediaItemId?: string;
}

/** Marks a numeric answer as a measurement of the client. */
export interface ProgressTracking {
  readonly enabled?: boolean;
  readonly metricKey?: string;
  readonly autoSave?: boolean;
}

export interface Question {
  /** Other writers may leave it out. */
  readonly id?: string;
  readonly type: QuestionType;
  /** The answer key, unique within the form. */
  readonly name: string;
  readonly title?: string;
  readonly description?: string;
  readonly required?: boolean;
  readonly choices?: readonly Choice[];
  readonly rateMin?: number | undefined;
  readonly rateMax?: number | undefined;
  readonly min?: number | undefined;
  readonly max?: number | undefined;
  readonly step?: number | undefined;
  readonly validators?: readonly ValidatorRef[];
  readonly visibleIf?: string;
  readonly enableIf?: string;
  readonly readOnlyIf?: string;
  readonly html?: string;
  readonly metadata?: {
    readonly content?: ContentBlockMetadata;
    readonly progressTracking?: ProgressTracking;
  };
}

export interface Panel {
  readonly id?: string;
  readonly type: 'panel';
  readonly name: string;
  readonly title?: string;
  readonly elements: readonly ElementNode[];
}

export type ElementNode = Panel | Question;

export interface Page {
  readonly id?: string;
  readonly title?: string;
  readonly description?: string;
  readonly visibleIf?: string;
  readonly elements: readonly ElementNode[];
}

export interface FormSettings {
  readonly autosave?: boolean;
}

export interface FormSchema {
  readonly version: string;
  readonly id: string;
  readonly title: string;
  readonly description?: string;
  readonly pages: readonly Page[];
  readonly settings?: FormSettings;
}

/** By answer key. */
export type Answers = UnknownRecord;

/** Pages and panels from other writers may lack their list, which every reader walks. */
function withElements(group: UnknownRecord): UnknownRecord {
  const elements = Array.isArray(group.elements) ? group.elements.filter(isRecord) : [];
  return {
    ...group,
    elements: elements.map((each) => (each.type === 'panel' ? withElements(each) : each)),
  };
}

/** A stored definition, as an object or as JSON. Anything with a list of pages counts as one. */
export function parseFormSchema(stored: unknown): FormSchema | null {
  const value = jsonValue(stored);
  if (!isRecord(value) || !Array.isArray(value.pages)) return null;
  const form: object = { ...value, pages: value.pages.filter(isRecord).map(withElements) };
  return form as FormSchema;
}

export const isContentBlock = (type: string): boolean => isOneOf(CONTENT_BLOCK_TYPES, type);

export const isAnswerable = (type: string): boolean =>
  type !== 'panel' && type !== 'html' && !isContentBlock(type);

export const flattenPanels = (elements: readonly ElementNode[]): Question[] =>
  elements.flatMap((each) => (each.type === 'panel' ? flattenPanels(each.elements) : each));

type MaybeForm = FormSchema | null | undefined;

/** Every element but the panels, content included, in the order of the form. */
export const elementsOf = (schema: MaybeForm): Question[] =>
  schema?.pages.flatMap((page) => flattenPanels(page.elements)) ?? [];

export const questionsOf = (schema: MaybeForm): Question[] =>
  elementsOf(schema).filter(({ type }) => isAnswerable(type));

export const countQuestions = (schema: MaybeForm): number => questionsOf(schema).length;

/** `false` and 0 are answers. */
export const isUnanswered = (value: unknown): boolean =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length);

export const answerTo = (answers: Answers | null, name: string): unknown =>
  ownEntry(answers ?? {}, name);

/** Any stored value as text. */
export const answerText = (value: unknown): string =>
  isUnanswered(value) ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value);

/** Some forms send a number as it was typed, "4,5" among them. */
export const answerNumber = (value: unknown): number | null =>
  finiteOrNull(isText(value) ? value.replace(',', '.') : value);

/** A single value is accepted where a list is expected. */
export const answerList = (value: unknown): readonly unknown[] =>
  Array.isArray(value) ? value : isUnanswered(value) ? [] : [value];

/** Answer key to metric key, for the questions whose answers are measurements. */
export const metricKeysFor = (schema: MaybeForm): ReadonlyMap<string, string> =>
  new Map(
    questionsOf(schema).flatMap(({ name, metadata }) => {
      const { enabled, metricKey } = metadata?.progressTracking ?? {};
      return enabled && metricKey ? [[name, metricKey]] : [];
    }),
  );
