/*
 * Memoizes a survey's evaluation by the identity of schema and answers, so callers should pass
 * stable objects.
 */
import type { Answers, FormSchema } from '@shared/surveys/form-schema';
import { SurveyEvaluation } from '@shared/surveys/survey-evaluation';
import { useMemo } from 'react';

export const useSurveyEvaluation = (schema: FormSchema | null, answers: Answers | null) =>
  useMemo(() => SurveyEvaluation.of(schema, answers), [schema, answers]);
