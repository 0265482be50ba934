/*
 * Draws the muscle load of a whole workout beside the day list. Entries of all days are flattened
 * into one list, each weighted by its number of working sets and joined with the muscle
 * engagements of its exercise, and the sum is drawn as a map. A custom comparison keeps typing in
 * weights or notes from redrawing the map.
 */
import { computeMuscleLoad } from '@shared/analytics/muscle-load';
import { parsePrescription } from '@shared/training/prescription';
import type { TemplateDayData, TemplateExerciseData } from '@shared/training/template-data';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { MuscleLoadMap } from '@/features/exercises/components/muscles/muscle-load-map';
import { useMuscleMapFigure } from '@/features/exercises/hooks/use-muscle-map-figure';
import { useEditorScope } from './editor-scope';

type Entry = TemplateExerciseData;

const entriesOf = (days: readonly TemplateDayData[]) => days.flatMap((day) => day.exercises);

/**
 * Warm-up sets don't count: four sets with one warm-up give a weight of 3.
 */
const workingSets = (entry: Entry) =>
  parsePrescription(entry.prescription).sets.filter((set) => !set.isWarmup).length;

/**
 * The identity check comes first, so entries an edit left untouched are not parsed again. `b` may
 * be undefined because it is read by index.
 */
const loadsAlike = (a: Entry, b: Entry | undefined) =>
  a === b || (a.exercise_id === b?.exercise_id && workingSets(a) === workingSets(b));

/** Drawn again only when an exercise or its number of working sets changes. */
export const MuscleLoadColumn = memo(
  ({ days }: { days: readonly TemplateDayData[] }) => {
    const { t } = useTranslation();
    // Changes of this context redraw the column whatever the comparison below returns, which is
    // how the map appears once the exercises have loaded.
    const { exercises, plan } = useEditorScope();
    const figure = useMuscleMapFigure(plan?.clientId);
    // An entry whose exercise isn't found stays in the list with no engagements, so it adds
    // nothing to a muscle.
    const items = entriesOf(days).map((entry) => ({
      weight: workingSets(entry),
      engagements: exercises.byId.get(entry.exercise_id ?? '')?.muscleEngagements ?? [],
    }));
    return (
      <aside className="@min-[1000px]:w-85 shrink-0 @min-[1000px]:overflow-y-auto border-hairline @max-[1000px]:border-t @min-[1000px]:border-l px-6 pb-4">
        <header className="mb-2 flex h-9 items-center justify-between gap-2">
          <h3 className="font-semibold">{t('workouts.editor.muscleLoad')}</h3>
          <span className="text-2xs text-foreground-subtle">
            {t('workouts.editor.muscleLoadBasis')}
          </span>
        </header>
        {items.length > 0 && exercises.byId.size > 0 ? (
          <MuscleLoadMap
            load={computeMuscleLoad(items)}
            figure={figure}
            height={280}
            unitLabel={t('workouts.editor.sets')}
          />
        ) : (
          !exercises.isLoading && (
            <p className="text-foreground-muted">{t('workouts.editor.muscleLoadHelp')}</p>
          )
        )}
      </aside>
    );
  },
  (before, after) => {
    // Returning true skips the redraw. Entries are compared by position across all days, so
    // swapping two different exercises redraws, while a renamed day does not.
    const [a, b] = [entriesOf(before.days), entriesOf(after.days)];
    return a.length === b.length && a.every((entry, index) => loadsAlike(entry, b[index]));
  },
);
