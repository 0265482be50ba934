import { surveyAnchorDay } from '@shared/surveys/schedule';
import { useClientTimezone } from '@/hooks/use-client-day';
import { useEntityDetail } from '@/hooks/use-entity';
import type { SurveyDetail } from '../lib/survey-records';

/**
 * The day from which a client's survey counts its recurrence. Null for a template without a start:
 * each client's copy begins on the day of its assignment.
 */
export function useScheduleStart(survey: SurveyDetail): string | null {
  const { startDate, createdAt, clientContractId } = survey;
  const contract = useEntityDetail('clientContracts', clientContractId).data;
  const timezone = useClientTimezone(contract?.client_id);
  return surveyAnchorDay(
    { start_date: startDate, created_at: clientContractId && createdAt },
    timezone,
  );
}
