/*
 * Takes a plan as speech or text, shows the draft made from it, and lets the user correct and
 * apply it. The dictation hook owns the state, the recorder and the requests; this component
 * derives from them what is locked, what counts as empty and which buttons appear. Edits in the
 * text and the review rows go back as dispatched actions. Sending produces a draft, and only with
 * a draft do the review, the discard button and the apply button show.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog, Textarea } from '@/components/ui';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { useUsageOverlay } from '@/hooks/use-usage-overlay';
import { type PlanDictationHost, usePlanDictation } from '../../hooks/use-plan-dictation';
import { draftEntryCount } from '../../lib/dictation/dictation-state';
import { DictationErrorNote } from './dictation-error-note';
import { RecorderRow } from './recorder-row';
import { ReviewDay } from './review-day';

/** Speak or type a plan, review what the server made of it, and apply it. Mount it to open it. */
export function PlanDictationDialog(host: PlanDictationHost) {
  const { t } = useTranslation();
  const { state, dispatch, recorder, canApply, unresolved, sendText, sendRecording, apply } =
    usePlanDictation(host);
  const { phase, draft, error, focusText } = state;
  // Needed because focus is moved by code when the state asks for it.
  const textField = useRef<HTMLTextAreaElement>(null);
  // While a request or the apply step runs, text, review rows and recorder are frozen, so the
  // input cannot drift from what is being processed.
  const isLocked = phase === 'sending' || phase === 'applying';
  // The recorder's idle and error states hold no audio, so they do not count as a recording.
  const hasRecording = recorder.state === 'recording' || recorder.state === 'recorded';
  // Empty means that closing loses nothing: no draft phase, only blanks in the text, and no audio
  // running or kept. Text of three spaces is still empty, but a recording without text is not.
  const isEmpty = phase === 'input' && !state.transcript.trim() && !hasRecording;
  useUsageOverlay('plan_dictation', true);
  // The guard gets the transcript as the text at stake. A running apply counts as sending, while a
  // request for a draft does not.
  useUnsentGuard({
    isUnsent: !isEmpty,
    isSending: phase === 'applying',
    text: state.transcript,
    discard: host.onClose,
  });

  // Serves a request for focus once: it moves the focus to the text field, then reports that with
  // text_focused. The flag is in the dependencies, so a later request runs the effect again.
  useEffect(() => {
    if (!focusText) return;
    textField.current?.focus();
    dispatch({ type: 'text_focused' });
  }, [focusText, dispatch]);

  // Cancel stays usable while a draft is being requested and is blocked only while applying. The
  // loading mark follows state.via, so it appears on the control that started the request, text or
  // audio. The text field is read-only rather than disabled when locked, which keeps it focusable
  // and its text selectable. The disabled fieldset locks the form controls of all review rows at
  // once. A day whose existing_day_id matches none of the editor's days gets no existing day and
  // is shown as new.
  return (
    <Dialog
      open
      size="wide"
      title={t('workouts.dictation.title')}
      // A stray click or key must not throw away what was said or typed.
      dismissable={isEmpty}
      onClose={host.onClose}
      bodyClassName="flex min-h-0 flex-col gap-3 overflow-y-auto px-4 py-2 *:shrink-0"
      footer={
        <>
          {draft && (
            <p role="status" className="mr-auto self-center text-foreground-muted">
              {unresolved.length > 0
                ? t('workouts.dictation.review.unresolved', { count: unresolved.length })
                : t('workouts.dictation.review.entries', { count: draftEntryCount(draft) })}
            </p>
          )}
          <Button variant="ghost" disabled={phase === 'applying'} onClick={host.onClose}>
            {t('common.cancel')}
          </Button>
          {draft && (
            <Button
              variant="ghost"
              disabled={isLocked}
              onClick={() => dispatch({ type: 'draft_discarded' })}
            >
              {t('workouts.dictation.discardDraft')}
            </Button>
          )}
          <Button
            variant={draft ? 'secondary' : 'primary'}
            disabled={isLocked}
            loading={phase === 'sending' && state.via === 'text'}
            onClick={sendText}
          >
            {t(draft ? 'workouts.dictation.structureAgain' : 'workouts.dictation.structure')}
          </Button>
          {draft && (
            <Button
              disabled={!canApply || phase === 'sending'}
              loading={phase === 'applying'}
              onClick={apply}
            >
              {t('common.apply')}
            </Button>
          )}
        </>
      }
    >
      <RecorderRow
        recorder={recorder}
        disabled={isLocked}
        isSending={phase === 'sending' && state.via === 'audio'}
        onSend={sendRecording}
      />
      <Textarea
        ref={textField}
        autoFocus
        rows={draft ? 3 : 7}
        label={t('workouts.dictation.text')}
        placeholder={t('workouts.dictation.textPlaceholder')}
        readOnly={isLocked}
        value={state.transcript}
        onChange={({ target }) => dispatch({ type: 'transcript_changed', text: target.value })}
      />
      {error && (
        <DictationErrorNote error={error} onDismiss={() => dispatch({ type: 'error_dismissed' })} />
      )}
      {draft && draft.warnings.length > 0 && (
        <p className="text-2xs text-warning-ink">
          {t('workouts.dictation.review.notPlaced', {
            fragments: draft.warnings.map(({ text, message }) => text || message).join(' · '),
          })}
        </p>
      )}
      <fieldset disabled={isLocked} className="flex min-w-0 flex-col gap-3 empty:hidden">
        {draft?.plan.days.map((day) => (
          <ReviewDay
            key={day.id}
            day={day}
            existing={host.existingDays.find(({ id }) => id === day.existing_day_id)}
            unresolved={unresolved}
            dispatch={dispatch}
          />
        ))}
      </fieldset>
    </Dialog>
  );
}
