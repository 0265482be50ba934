/*
 * Prints a form as JSON and reads edited JSON back, reporting the first problem found. Syntax is
 * checked first, then the shape, then whether two elements share an answer key.
 */
import { parseJson } from '@shared/core/guards';
import { elementsOf, type FormSchema, parseFormSchema } from '@shared/surveys/form-schema';
import { z } from 'zod';

const text = z.string().nullish();
const number = z.number().nullish();
const heading = { id: text, title: text, description: text, visibleIf: text };

/** Only what the screens rely on. Other keys and unknown question types pass. */
const element: z.ZodType = z.object({
  ...heading,
  type: z.string().min(1),
  name: z.string().min(1),
  enableIf: text,
  readOnlyIf: text,
  html: text,
  min: number,
  max: number,
  step: number,
  rateMin: number,
  rateMax: number,
  choices: z.array(z.object({ value: z.union([z.string(), z.number()]), text })).nullish(),
  validators: z.array(z.object({ type: z.string() })).nullish(),
  metadata: z
    .object({
      content: z.object({ text, caption: text, fileName: text }).nullish(),
      progressTracking: z.object({ metricKey: text }).nullish(),
    })
    .nullish(),
  // A getter, because element isn't defined yet while its own schema is being built; panels nest
  // through it.
  get elements() {
    return z.array(element).optional();
  },
});

const form = z.object({
  ...heading,
  pages: z.array(z.object({ ...heading, elements: z.array(element) })),
});

export interface FormJsonProblem {
  readonly kind: 'syntax' | 'shape' | 'repeatedKey';
  /** The path of the bad field, or the repeated key. */
  readonly detail: string;
}

export const printFormJson = (schema: FormSchema): string => JSON.stringify(schema, null, 2);

export function readFormJson(json: string): { schema: FormSchema } | { problem: FormJsonProblem } {
  const value = parseJson(json);
  if (value === undefined) return { problem: { kind: 'syntax', detail: '' } };
  const issue = form.safeParse(value).error?.issues[0];
  // Zod serves as a check only. Its output would lack the keys not listed above, so the schema
  // returned is the one from parseFormSchema.
  const schema = parseFormSchema(value);
  if (issue || !schema)
    return { problem: { kind: 'shape', detail: issue?.path.join('.') || 'pages' } };
  const keys = elementsOf(schema).map(({ name }) => name);
  // For the keys a, b, a, the last is at index 2 but first found at 0, so a is reported.
  const repeated = keys.find((key, index) => keys.indexOf(key) !== index);
  return repeated ? { problem: { kind: 'repeatedKey', detail: repeated } } : { schema };
}
