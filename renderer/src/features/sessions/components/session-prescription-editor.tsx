/*
 * Offers a button that opens a small form for the weight and repetitions the plan has next for an
 * exercise. The target is read over IPC once the form is open, useVersionedDraft keeps what is
 * typed over it, and saving turns the draft into a whole prescription. That goes out together with
 * the version and display unit of the target the draft was based on. When a save is reported as
 * outdated, a button reads the latest target and carries the typed figures over to it.
 */
import { isSameJson } from '@shared/core/canonical-json';
import { joinFacts } from '@shared/text/join-facts';
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import type { SessionPrescriptionTarget } from '@shared/training/session-commands';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button, ErrorState, Input, Spinner, UIcon } from '@/components/ui';
import { useReplacedDays } from '@/features/plans/hooks/use-replaced-days';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useTypedUnits } from '@/hooks/use-unit-system';
import { changedFields } from '@/lib/changed-fields';
import { enumLabel } from '@/lib/enum-label';
import { showSuccessToast } from '@/lib/feedback';
import { formatWeekdayDate, loadScale } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useEntryMetrics } from '../hooks/use-entry-metrics';
import { useVersionedDraft } from '../hooks/use-versioned-draft';
import {
  applyTargetDraft,
  rebasedDraft,
  type TargetDraft,
  targetDraftOf,
} from '../lib/next-target';
import { refusedRead } from '../lib/refusals';
import { figuresInWords } from '../lib/typed-targets';

interface SessionEntryIds {
  sessionId: string;
  sessionExerciseId: string;
}

/** Sets the plan's next weight and repetitions for an exercise of a performed session. */
export function SessionPrescriptionEditor(ids: SessionEntryIds) {
  const { t } = useTranslation();
  // The editor is mounted only while this is true, so nothing is read before the button is
  // pressed.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className="-ml-2"
        hidden={isOpen}
        onClick={() => setOpen(true)}
      >
        <UIcon name="goal" size={14} />
        {t('workouts.nextTarget.title')}
      </Button>
      {isOpen && <TargetEditor ids={ids} onClose={() => setOpen(false)} />}
    </>
  );
}

interface TargetEditorProps {
  ids: SessionEntryIds;
  onClose: () => void;
}

function TargetEditor({ ids, onClose }: TargetEditorProps) {
  const read = useIpcQuery(
    queryKeys.clientActivity.nextTarget(ids.sessionId, ids.sessionExerciseId),
    () => ipc.workouts.getSessionPrescriptionTarget(ids.sessionId, ids.sessionExerciseId),
    { meta: { background: true } },
  );
  useOpenerFocus();
  // Data comes before the error, so a form that is already shown stays, with what was typed, even
  // if a later read fails.
  if (read.data)
    return <TargetForm ids={ids} target={read.data} reload={read.refetch} onClose={onClose} />;
  return read.error ? (
    <ErrorState variant="compact" {...refusedRead(read)} />
  ) : (
    <Spinner size="sm" />
  );
}

interface TargetFormProps extends TargetEditorProps {
  target: SessionPrescriptionTarget;
  reload: () => Promise<{ data?: SessionPrescriptionTarget | undefined }>;
}

/**
 * Two versions of the target meet here: `target` is the one last read, while editor.base is the
 * one the draft is checked and sent against. The weight's unit label also comes from the base, so
 * that it fits the figure that was typed.
 */
function TargetForm({ ids, target, reload, onClose }: TargetFormProps) {
  const { t } = useTranslation();
  const exceptions = useReplacedDays(target.exercise.user_id, target.exercise.id);
  const units = useTypedUnits();
  const editor = useVersionedDraft<SessionPrescriptionTarget, TargetDraft>({
    target,
    // applyTargetDraft gives either the new prescription or a string, and that string is the last
    // part of the translation key for the problem.
    problemOf(draft, base) {
      const next = applyTargetDraft(base, draft, units);
      return typeof next === 'string' ? t(`workouts.nextTarget.${next}`) : null;
    },
    wordsOf: (draft, base) =>
      figuresInWords(t, changedFields({ ...draft }, { ...targetDraftOf(base, units) })),
    async send(draft, base) {
      const next = applyTargetDraft(base, draft, units);
      if (typeof next === 'string') return;
      // The stored prescription is parsed and serialized again, so that both sides of the
      // comparison below have gone through the same serializer.
      const [stored, prescription] = [parsePrescription(base.exercise.prescription), next].map(
        serializePrescription,
      );
      // A figure that was changed and then typed back leaves nothing to store: no write, no reload
      // and no toast follow.
      if (!prescription || isSameJson(prescription, stored)) return;
      // Both expected values come from the base, not from the newest target, so they tell which
      // version the trainer saw while typing. A missing updated_at is sent as an empty string.
      unwrap(
        await ipc.workouts.updateSessionPrescription({
          ...ids,
          prescription,
          expectedUpdatedAt: base.exercise.updated_at ?? '',
          expectedLoadDisplayUnit: base.loadDisplayUnit,
        }),
      );
      // The target held here still has the figures from before the write, so it is read again
      // before success is reported.
      await reload();
      showSuccessToast(t('workouts.nextTarget.saved'));
    },
  });
  const { user_id, exercise_id, prescription } = target.exercise;
  const { keys } = useEntryMetrics(user_id, exercise_id, parsePrescription(prescription));
  // Filtering this fixed pair keeps weight before reps whatever the order of the keys: reps, rpe,
  // weight gives weight and reps, and reps alone gives a single field.
  const fields = (['weight', 'reps'] as const).filter((field) => keys.includes(field));
  // Until something is typed there is no draft, and the target's own figures are shown. The first
  // change spreads this object, so the draft has both figures from the start.
  const draft = editor.draft ?? targetDraftOf(target, units);

  async function takeLatest(): Promise<void> {
    const { data: latest } = await reload();
    // Without data the draft and its old base stay as they are, so a failed read loses nothing
    // that was typed.
    if (latest) editor.rebase(latest, (typed, base) => rebasedDraft(typed, base, latest, units));
  }

  return (
    <form
      aria-label={t('workouts.nextTarget.title')}
      className="flex flex-wrap items-end gap-3 py-2"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        void editor.save();
      }}
    >
      <p className="w-full text-2xs text-foreground-muted">
        {joinFacts(
          t('workouts.nextTarget.title'),
          target.planName,
          target.workoutName,
          target.day && formatWeekdayDate(target.day),
          exceptions && t('clients.planList.exceptionsStay', { days: exceptions }),
        )}
      </p>
      {fields.map((field) => (
        <div key={field} className="w-28">
          <Input
            inputMode="decimal"
            label={enumLabel(t, 'metricField', field)}
            unit={
              field === 'weight' ? loadScale(editor.base.loadDisplayUnit, units).label : undefined
            }
            autoFocus={field === 'weight'}
            value={draft[field]}
            readOnly={editor.isSaving}
            onChange={(event) => editor.change({ ...draft, [field]: event.target.value })}
          />
        </div>
      ))}
      {!keys.includes('reps') && <p className="w-full">{t('workouts.nextTarget.withoutReps')}</p>}
      <FormButtons
        isSaving={Boolean(editor.isSaving)}
        disabled={!editor.draft}
        onCancel={() => {
          editor.discard();
          onClose();
        }}
      />
      {editor.error && (
        <p role="alert" className="flex w-full items-center gap-3 text-danger-ink">
          {editor.error}
          {editor.isOutdated && (
            <Button type="button" variant="secondary" size="sm" onClick={takeLatest}>
              {t('workouts.nextTarget.reload')}
            </Button>
          )}
        </p>
      )}
    </form>
  );
}
