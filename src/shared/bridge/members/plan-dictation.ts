/*
 * Turns a dictation into a plan draft and reports afterwards what became of it. The draft's
 * `draft_id` goes back as `draftId` in the outcome call.
 */
import { request } from '../member';

export interface PlanDictationDraft {
  readonly draft_id: string;
  readonly transcript: string;
  readonly language: string;
  readonly provider: { readonly transcriber: string; readonly structurer: string };
  /**
   * The days are untyped, so check each one before it enters a plan.
   */
  readonly plan: { readonly sequential: boolean; readonly days: readonly unknown[] };
  readonly warnings: readonly unknown[];
}

export const planDictationMembers = {
  planDictationDictate: request<[body: object], PlanDictationDraft>('planDictation:dictate'),
  planDictationOutcome:
    request<[{ readonly draftId: string; readonly body: object }]>('planDictation:outcome'),
};
