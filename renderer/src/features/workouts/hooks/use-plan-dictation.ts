/*
 * Turns spoken or typed words into a draft plan, and applies the draft through the host. Both ways
 * of input meet in structure(), which sends the request and reports its result to the reducer. The
 * plan to apply is derived from that state in each render, and apply() does nothing while it is
 * null. Usage is reported alongside: one flow spans the attempts until it is finished, and closes
 * with a successful apply or with unmounting.
 */
import { catalogLanguage } from '@shared/training/activity-catalogue';
import {
  type DictationRequest,
  PLAN_DICTATION_MAX_AUDIO_BYTES,
  type PlanDictationTarget,
} from '@shared/training/dictation-draft';
import type { TemplateDayData } from '@shared/training/template-data';
import type { UsageOutcome } from '@shared/usage/catalogue';
import { useEffect, useReducer, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useFeatureFlags } from '@/hooks/use-feature-flags';
import { beginUsageFlow, trackUsage, type UsageFlowHandle } from '@/lib/usage/reporting';
import type { DictationApplyPlan } from '../lib/dictation/apply-plan';
import {
  dictatePlan,
  PlanDictationError,
  type PlanDictationErrorKind,
} from '../lib/dictation/dictate-plan';
import {
  applyPlanFor,
  type DictationVia,
  dictationReducer,
  initialDictationState,
  unresolvedEntryIds,
} from '../lib/dictation/dictation-state';
import { blobToBase64 } from '../lib/dictation/microphone';
import { useDictationRecorder } from './use-dictation-recorder';

const PLAN_DICTATION_FLAG = 'plan_dictation';

/** Fails closed. It only hides the button; the server decides for itself. */
export const usePlanDictationEnabled = (): boolean =>
  useFeatureFlags().data?.[PLAN_DICTATION_FLAG] === true;

/**
 * The Record type makes a new error kind fail to compile until it has an outcome here.
 */
const OUTCOMES: Readonly<Record<PlanDictationErrorKind, UsageOutcome>> = {
  quota_exceeded: 'limit',
  feature_disabled: 'permission',
  network: 'network',
  dictation_unavailable: 'network',
  empty_input: 'validation',
  audio_too_large: 'validation',
  text_too_long: 'validation',
  invalid_response: 'error',
  unknown: 'error',
};

const dictationInput = (via: DictationVia) => (via === 'audio' ? 'speech' : 'text');

export interface PlanDictationHost {
  target: PlanDictationTarget;
  /**
   * Their ids and names go with the request. An empty list asks for a new plan instead of
   * additions to one.
   */
  existingDays: readonly TemplateDayData[];
  onClose: () => void;
  /** Applies all of it or nothing. Resolves false when cancelled. */
  onApply: (plan: DictationApplyPlan) => Promise<boolean>;
}

export function usePlanDictation({ target, existingDays, onClose, onApply }: PlanDictationHost) {
  const language = catalogLanguage(useTranslation().i18n.language);
  const [state, dispatch] = useReducer(dictationReducer, initialDictationState);
  const recorder = useDictationRecorder();
  const flow = useRef<UsageFlowHandle>(null);
  // Reads the ref at unmount, so it reaches the flow begun last and not the null of the first
  // render.
  useEffect(() => () => flow.current?.abandon(), []);
  const dayIds = new Set(existingDays.map(({ id }) => id));
  const plan = applyPlanFor(state, dayIds);

  // The content comes as a function so that it is prepared after request_started and inside the
  // try. A recording that can't be encoded thus ends as a failed request, like an error of the
  // server.
  async function structure(
    via: DictationVia,
    content: () => Promise<Pick<DictationRequest, 'text' | 'audio'>>,
  ): Promise<void> {
    const input = dictationInput(via);
    dispatch({ type: 'request_started', via });
    // A retry after a failure goes on with the same flow; only a finished one is replaced.
    if (!flow.current || flow.current.finished)
      flow.current = beginUsageFlow('dictation', { input });
    trackUsage('dictation_started', { input });
    try {
      const days = existingDays.map(({ id, name }) => ({ id, name }));
      const mode =
        days.length > 0
          ? ({ mode: 'append', existing_days: days } as const)
          : ({ mode: 'create' } as const);
      dispatch({
        type: 'request_succeeded',
        draft: await dictatePlan({ language, target, ...mode, ...(await content()) }),
      });
      trackUsage('dictation_structured', { input, outcome: 'ok' });
      // Only now, after the draft has arrived: a failed request leaves the recording in place to
      // be sent again.
      if (via === 'audio') recorder.discard();
    } catch (error) {
      // Any other exception is wrapped as 'unknown', so the reducer and OUTCOMES get a kind that
      // they know.
      const { kind, retryAfter } =
        error instanceof PlanDictationError ? error : new PlanDictationError('unknown');
      dispatch({ type: 'request_failed', kind, retryAfter });
      trackUsage('dictation_structured', { input, outcome: OUTCOMES[kind] });
    }
  }

  function sendText(): void {
    const text = state.transcript.trim();
    if (text) void structure('text', async () => ({ text }));
    else dispatch({ type: 'request_failed', kind: 'empty_input' });
  }

  function sendRecording(): void {
    if (recorder.state !== 'recorded') return;
    const { blob, mime } = recorder.recording;
    // Compares the raw bytes, before base64 makes four characters of every three. Refusing here
    // spares the encoding and the request.
    if (blob.size > PLAN_DICTATION_MAX_AUDIO_BYTES)
      dispatch({ type: 'request_failed', kind: 'audio_too_large' });
    else
      void structure('audio', async () => ({
        audio: { data_base64: await blobToBase64(blob), mime },
      }));
  }

  // The three endings differ. A cancelled apply returns to the draft without a usage report, a
  // success completes the flow and closes, and an exception reports an incomplete apply and leaves
  // the dialog open with its flow unfinished.
  async function apply(): Promise<void> {
    if (!plan) return;
    const usage = {
      input: dictationInput(state.via),
      mode: target === 'workout_template' ? 'template' : 'client_plan',
    } as const;
    dispatch({ type: 'apply_started' });
    try {
      if (!(await onApply(plan))) return dispatch({ type: 'apply_cancelled' });
      trackUsage('dictation_applied', usage);
      flow.current?.complete();
      onClose();
    } catch {
      dispatch({ type: 'apply_failed' });
      trackUsage('dictation_applied', { ...usage, complete: 'no' });
    }
  }

  return {
    state,
    dispatch,
    recorder,
    canApply: plan !== null,
    unresolved: unresolvedEntryIds(state.draft, dayIds),
    sendText,
    sendRecording,
    apply,
  };
}
