/*
 * Checks the typed form of a new survey link and turns it into the request that creates it.
 */
import type { CreateSurveyLinkInput } from '@shared/surveys/intake';
import { endOfDay } from '@/lib/format';

/** The form of a new link, as typed. Empty fields set no limit. */
export interface LinkSettings {
  readonly label: string;
  readonly trainerIds: readonly string[];
  readonly accessCode: string;
  readonly lastDay: string;
  readonly cap: string;
}

/**
 * True marks a problem. Days are compared as text, which needs year-first, zero-padded dates;
 * today itself passes. A cap runs from 1 to 999999999, so "0" and "05" fail.
 */
export const linkSettingsProblems = ({ lastDay, cap }: LinkSettings, today: string) => ({
  lastDay: lastDay !== '' && lastDay < today,
  cap: cap.trim() !== '' && !/^[1-9]\d{0,8}$/.test(cap.trim()),
});

/**
 * Expects a cap that passed linkSettingsProblems, since Number would turn other text into NaN.
 * Blank optional fields are left out.
 */
export function toLinkRequest(surveyId: string, settings: LinkSettings): CreateSurveyLinkInput {
  const [access_code, cap] = [settings.accessCode.trim(), settings.cap.trim()];
  const expires_at = endOfDay(settings.lastDay);
  return {
    survey_id: surveyId,
    label: settings.label.trim(),
    assign_trainer_ids: settings.trainerIds,
    ...(access_code && { access_code }),
    ...(expires_at && { expires_at }),
    ...(cap && { max_submissions: Number(cap) }),
  };
}
