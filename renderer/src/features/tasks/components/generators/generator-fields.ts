import type { ChangeEvent } from 'react';
import type { useDraftForm } from '@/hooks/use-draft-form';
import type { TaskGeneratorFormData } from '../../lib/generator-form';

export type GeneratorDraft = ReturnType<typeof useDraftForm<TaskGeneratorFormData>>;

/** Spread onto an `Input` for a number that may be left empty. */
export const numberField = (value: number | null | undefined, set: (value?: number) => void) => ({
  type: 'number',
  value: value ?? '',
  onChange: ({ target }: ChangeEvent<HTMLInputElement>) =>
    set(target.value === '' ? undefined : Number(target.value)),
});
