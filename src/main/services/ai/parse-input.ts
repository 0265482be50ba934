import { AiError } from '@shared/ai/ai-error';
import type { ZodType } from 'zod';

const MAX_ISSUES = 5;

/** Names the offending fields, so that an assistant can correct its call. */
export function parseInput<T>(schema: ZodType<T>, input: unknown): T {
  const parsed = schema.safeParse(input);
  if (parsed.success) return parsed.data;
  const issues = parsed.error.issues
    .slice(0, MAX_ISSUES)
    .map(({ path, message }) => [path.join('.'), message].filter(Boolean).join(': '));
  throw new AiError('invalid_input', `Ungültige Eingabe. ${issues.join('; ')}`);
}
