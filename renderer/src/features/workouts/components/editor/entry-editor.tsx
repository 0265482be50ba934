/*
 * Edits one entry of a day: its head, its sets and, around them, metrics, machine and progression.
 * The stored entry becomes a view model whose parsed prescription feeds the parts, and their
 * changes return through prescribe, which writes the whole prescription back. Only the machine has
 * an operation of its own. Which columns the sets have follows from the metric schema, worked out
 * here from the entry, the client and the exercise.
 */
import { WIRE_RAW } from '@shared/core/wire-raw';
import { activityMetricsSchema, catalogLanguage } from '@shared/training/activity-catalogue';
import { entryMetricsSchema, resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import { type ExercisePrescription, serializePrescription } from '@shared/training/prescription';
import type { TemplateExerciseData } from '@shared/training/template-data';
import { memo, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { useLoadUnit } from '@/features/exercises/hooks/use-equipment-variants';
import { unreadableDocument } from '@/lib/editors/unreadable-document';
import { useClientMetricOverride } from '../../hooks/use-client-metric-override';
import { templateExerciseToViewModel } from '../../lib/entry-view';
import { ClientExerciseMetricOverride } from '../metrics/client-exercise-metric-override';
import { ExerciseMetricsInline } from '../metrics/exercise-metrics-inline';
import { FlexibleCardioEditor } from '../sets/flexible-cardio-editor';
import { SetEditorInline } from '../sets/set-editor-inline';
import { useEditorScope } from './editor-scope';
import { EntryHead } from './entry-head';
import { EntryMachine } from './entry-machine';
import { EntryProgression } from './entry-progression';

export interface EntryEditorProps {
  dayId: string;
  entry: TemplateExerciseData;
  /** Just added: it takes the focus, so that typing can go on. */
  isNew: boolean;
  hasProgressed: boolean;
}

/**
 * With memo, an edit in one entry doesn't redraw the others, as long as their props and the scope
 * stay the same objects.
 */
export const EntryEditor = memo(({ dayId, entry, isNew, hasProgressed }: EntryEditorProps) => {
  const { language } = useTranslation().i18n;
  const { operations, readOnly, draftRecovery, exercises, plan } = useEditorScope();
  const article = useRef<HTMLElement>(null);
  const view = templateExerciseToViewModel(entry, exercises.names, catalogLanguage(language));
  const { prescription, exerciseId, exerciseName } = view;
  // Undefined if the entry has no exercise or the map doesn't hold it; the choice of a machine is
  // then left out.
  const exercise = exercises.byId.get(exerciseId ?? '');
  const isActivity = view.kind === 'activity';
  const loadUnit = useLoadUnit(entry.equipment_variant_id);

  const clientOverride = useClientMetricOverride(plan?.clientId, exerciseId).data;
  // Set when the client's metrics are changed in this entry. It goes before the loaded override,
  // so the new columns show without waiting for another load.
  const [pickedOverride, setPickedOverride] = useState<readonly string[]>();
  // These are the keys for an entry that names none itself, hence the null in the first place. If
  // the client's override is duration, an entry without keys shows duration, while one that lists
  // reps keeps reps.
  const defaultKeys = resolveEffectiveMetricKeys(
    null,
    pickedOverride ?? clientOverride,
    exercise?.metricsSchema,
  );
  // An activity's metrics come from its type alone; neither the client's override nor an exercise
  // plays a part.
  const metricsSchema = isActivity
    ? activityMetricsSchema(view.activityType)
    : entryMetricsSchema(
        prescription.metricKeys ?? defaultKeys,
        prescription,
        exercise?.metricsSchema,
      );

  // Lays the change over the parsed prescription, so a change of the sets keeps metrics, superset
  // and extras. The merge is shallow: a field in the change replaces the old one whole. That is
  // why metricFieldDefs are merged by the caller below, or naming a second metric would lose the
  // definition of the first.
  const prescribe = (change: Partial<ExercisePrescription>) =>
    operations.updateExercisePrescription(
      dayId,
      entry.id,
      serializePrescription({ ...prescription, ...change }),
    );

  // Focuses the first cell of the new entry and then scrolls only as far as needed to show it. The
  // effect has to stand above the early return, since React needs the same hooks at each render.
  // An unreadable entry has no ref attached, so nothing happens for it.
  useEffect(() => {
    if (!isNew) return;
    article.current?.querySelector<HTMLElement>('[data-cell]')?.focus();
    article.current?.scrollIntoView({ block: 'nearest' });
  }, [isNew]);

  // Its sets would look like none, and an edit of them would hold up the whole plan's.
  const unreadable = unreadableDocument(entry[WIRE_RAW]?.prescription);
  if (unreadable) {
    // The head gets no onSupersetChange here, because prescribe would write the whole prescription
    // anew, with sets that merely look empty.
    return (
      <article aria-label={exerciseName}>
        <EntryHead dayId={dayId} view={view} hasProgressed={hasProgressed} />
        <ErrorState variant="compact" error={unreadable} />
      </article>
    );
  }

  // The disabled fieldset switches off all controls inside it, so the parts below aren't told
  // about readOnly; the sets get it as a prop. The client's metric override needs an exercise, a
  // client and a contract, the machine a plan and a known exercise. In a template, therefore, both
  // are missing, while progression is there for any entry with an exercise.
  return (
    <article ref={article} aria-label={exerciseName} data-entry={entry.id}>
      <EntryHead
        dayId={dayId}
        view={view}
        hasProgressed={hasProgressed}
        onSupersetChange={(supersetId) => prescribe({ supersetId })}
      />
      <SetEditorInline
        sets={prescription.sets}
        semantics={isActivity ? 'interval' : 'set'}
        metricsSchema={metricsSchema}
        loadUnit={loadUnit}
        readOnly={readOnly}
        draftRecovery={draftRecovery}
        onChange={(sets) => prescribe({ sets })}
      >
        <fieldset disabled={readOnly} className="contents">
          {isActivity ? (
            <FlexibleCardioEditor
              prescription={prescription}
              activityType={view.activityType}
              onChange={(extras) => prescribe({ extras })}
            />
          ) : (
            <ExerciseMetricsInline
              exerciseName={exerciseName}
              metricKeys={prescription.metricKeys ?? []}
              defaultKeys={defaultKeys}
              metricsSchema={metricsSchema}
              onChange={(metricKeys, named) =>
                prescribe({
                  metricKeys,
                  metricFieldDefs: { ...prescription.metricFieldDefs, ...named },
                })
              }
            />
          )}
          {exerciseId && plan?.clientId && plan.contractId && (
            <ClientExerciseMetricOverride
              clientUserId={plan.clientId}
              clientContractId={plan.contractId}
              exerciseId={exerciseId}
              exerciseName={exerciseName}
              defaultMetricsSchema={exercise?.metricsSchema}
              onKeysChange={setPickedOverride}
            />
          )}
          {plan && exercise && (
            <EntryMachine
              exercise={exercise}
              variantId={entry.equipment_variant_id ?? null}
              onChange={(...machine) => operations.setMachine(dayId, entry.id, ...machine)}
            />
          )}
          {exerciseId && (
            <EntryProgression
              entryId={entry.id}
              sets={prescription.sets}
              loadUnit={loadUnit}
              exerciseId={exerciseId}
              exerciseName={exerciseName}
            />
          )}
        </fieldset>
      </SetEditorInline>
    </article>
  );
});
