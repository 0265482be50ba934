/*
 * Shows a grid of exercise buttons and, once one is pressed, a card with the figures of that
 * exercise beside it. The grid owns the only state, the id of the chosen exercise; the detail card
 * gets the matching record and a callback that clears the id. Names are resolved before rendering,
 * so that button and card title agree.
 */
import type { PortfolioExerciseSummary } from '@shared/analytics/portfolio-metrics';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CardNote, CardRow, CutText } from '@/components/report/report-layout';
import { Card } from '@/components/ui/card';
import { GlyphButton } from '@/components/ui/glyph-button';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { NO_VALUE } from '@/lib/format';
import { formatLift, formatWeight } from '@/lib/format/units';

const PREFIX = 'analytics.exerciseProgression';

interface GridProps {
  exercises: readonly PortfolioExerciseSummary[];
  /**
   * The summary's own name goes in as the fallback.
   */
  nameOf: (exerciseId: string, fallback: string) => string;
}

/** The company's exercises, and the figures of the chosen one. */
export function ExerciseGrid({ exercises: summaries, nameOf }: GridProps) {
  const { t } = useTranslation();
  // Copies each summary with its resolved name, leaving the caller's readonly list untouched.
  const exercises = summaries.map((each) => ({
    ...each,
    name: nameOf(each.exerciseId, each.name),
  }));
  // Holding the id rather than the record lets the open card pick up new figures when the
  // summaries change.
  const [selectedId, select] = useState<string>();
  // An id that is no longer in the list finds nothing, so the card closes and the grid goes back
  // to one column.
  const selected = exercises.find(({ exerciseId }) => exerciseId === selectedId);
  return (
    <CardRow columns={selected ? 'wideFirst' : 'one'}>
      <Card
        icon="dumbbell"
        title={t(`${PREFIX}.exercises`)}
        note={exercises.length > 0 ? t(`${PREFIX}.clickExercise`) : undefined}
      >
        {exercises.length === 0 && <CardNote>{t(`${PREFIX}.noExercises`)}</CardNote>}
        <div className="grid grid-cols-[repeat(auto-fill,minmax(200px,1fr))] gap-3">
          {exercises.map(({ exerciseId: id, name, clientCount, totalSessions }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === selectedId}
              onClick={() => select(id)}
              className="rounded-card border border-hairline px-3 py-2 text-left hover:bg-surface-2 aria-pressed:border-edge aria-pressed:bg-surface-2"
            >
              <CutText text={name} className="font-medium" />
              <span className="text-2xs text-foreground-muted">
                {t(`${PREFIX}.exerciseMeta`, {
                  count: clientCount,
                  sessions: t(`${PREFIX}.sessionsCount`, { count: totalSessions }),
                })}
              </span>
            </button>
          ))}
        </div>
      </Card>
      {selected && (
        <ExerciseDetail
          key={selected.exerciseId}
          exercise={selected}
          onClose={() => select(undefined)}
        />
      )}
    </CardRow>
  );
}

/**
 * The parent keys this card by exercise id, so choosing another exercise mounts it afresh and
 * `autoFocus` moves the focus to the close button again.
 */
function ExerciseDetail({
  exercise,
  onClose,
}: {
  exercise: PortfolioExerciseSummary;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  useOpenerFocus();
  const system = useUnitSystem();
  // Zero means there is no figure here: an `est1RM` of 0 is turned into null before formatting,
  // and a `bestWeight` of 0 shows `NO_VALUE` instead of a lift with no weight.
  const { name, clientCount, totalSessions, est1RM, bestWeight, bestSetReps } = exercise;
  return (
    <Card
      icon="dumbbell"
      title={name}
      trailing={<GlyphButton autoFocus icon="close" label={t('common.close')} onClick={onClose} />}
      className="sticky top-0 self-start"
    >
      <p className="text-foreground-muted">
        {t(`${PREFIX}.trackedBy`, {
          count: clientCount,
          sessions: t(`${PREFIX}.sessionsCount`, { count: totalSessions }),
        })}
      </p>
      <KpiRow className="my-3">
        <KpiTile
          label={t(`${PREFIX}.detail.est1RM`)}
          value={formatWeight(est1RM || null, 0, NO_VALUE, system)}
        />
        <KpiTile
          label={t(`${PREFIX}.detail.bestSet`)}
          value={bestWeight > 0 ? formatLift(bestWeight, bestSetReps, system) : NO_VALUE}
        />
      </KpiRow>
      <p className="text-2xs text-foreground-subtle">{t(`${PREFIX}.perClientTip`)}</p>
    </Card>
  );
}
