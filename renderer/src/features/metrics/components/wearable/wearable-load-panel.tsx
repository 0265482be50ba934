/*
 * Turns one wearable block into score cards. Workouts and earlier days are first brought into the
 * same `{ data, title }` shape, so that a single loop can spread either kind into a card. Today's
 * card is drawn even without data, from an empty entry, and then gives a reason in place of a
 * figure.
 */
import type { WearableBlock } from '@shared/insights/recovery';
import { useTranslation } from 'react-i18next';
import { formatWeekdayDayMonth } from '@/lib/format';
import { WearableScore } from './wearable-score';

const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(220px,1fr))] gap-3';

/** Today's strain and last night's score, then the workouts and the days before. */
export function WearableLoadPanel({ block }: { block: WearableBlock }) {
  const { t } = useTranslation();
  const { today, sleep } = block;
  // Today has its own card above and is left out here. The rest run in descending order of their
  // day strings, where a missing day counts as '' and goes last.
  const days = (block.days ?? [])
    .filter(({ day }) => day !== today?.day)
    .toSorted((a, b) => (b.day ?? '').localeCompare(a.day ?? ''))
    .map((data) => ({ data, title: formatWeekdayDayMonth(data.day) }));
  // `||` instead of `??`, so that an empty title also gets the general word.
  const workouts = (block.workouts ?? []).map((data) => ({
    data,
    title: data.title || t('wearable.workout'),
  }));
  // A group without scores goes as a whole, or its heading would stand over nothing.
  const groups = [
    { heading: t('wearable.workouts'), scores: workouts },
    { heading: t('wearable.earlierDays'), scores: days },
  ].filter(({ scores }) => scores.length > 0);

  return (
    <div className="flex flex-col gap-4">
      <div className="grid grid-cols-[repeat(auto-fit,minmax(270px,1fr))] gap-3">
        <WearableScore data={today ?? {}} title={t('wearable.today')} />
        {sleep && <WearableScore data={sleep} sleep />}
      </div>
      {groups.map(({ heading, scores }) => (
        <section key={heading}>
          <h3 className="mb-2 font-semibold">{heading}</h3>
          <div className={GRID}>
            {scores.map((score, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: workouts have no id, and titles repeat
              <WearableScore key={index} {...score} />
            ))}
          </div>
        </section>
      ))}
    </div>
  );
}
