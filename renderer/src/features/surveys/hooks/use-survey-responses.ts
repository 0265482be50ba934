/*
 * Reads the responses and completions of a survey, for one user or for everybody, with the same
 * row filter. The user id is part of the query key, so the two scopes are cached apart.
 */
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';
import { oldestFirst } from '../lib/response-diff';
import { toResponseDetail } from '../lib/survey-records';

const rowsOf = (surveyId: string, userId: string | undefined) => ({
  filters: [
    whereEquals('survey_id', surveyId),
    ...(userId ? [whereEquals('user_id', userId)] : []),
  ],
});

/** All of them, newest first: in a cut list the oldest one would pass for a first submission. */
export const useSurveyResponses = (surveyId: string, userId?: string) =>
  useQuery({
    queryKey: [...queryKeys.surveys.responses(surveyId), userId],
    // `reverse` works in place, but on the array that came from `map`, so `rows` keeps its order.
    queryFn: async () => {
      const rows = await fetchAllEntityRows('surveyResponses', rowsOf(surveyId, userId));
      return oldestFirst(rows.map(toResponseDetail)).reverse();
    },
  });

/**
 * Unlike the responses, these stay in the order in which the fetch returns them.
 */
export const useSurveyCompletions = (surveyId: string, userId?: string) =>
  useQuery({
    queryKey: [...queryKeys.surveys.completions(surveyId), userId],
    queryFn: () => fetchAllEntityRows('surveyCompletions', rowsOf(surveyId, userId)),
  });
