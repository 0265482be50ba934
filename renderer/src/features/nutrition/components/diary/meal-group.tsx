/*
 * Shows one diary section as a collapsible group: a header with title, time, entry count and total
 * calories, then a row for each entry. The header's sum is computed from the same entries that the
 * rows display, so the two stay in step. `EntryRow` puts together the details of a single entry
 * and copes with its missing values.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { formatUpTo } from '@/lib/format';
import {
  entryTotals,
  formatPortionSize,
  type NutritionEntryListItem,
} from '../../lib/diary-entries';
import type { DiarySection } from '../../lib/diary-sections';
import { MACRO_LETTERS } from '../../lib/nutrients';

export function MealGroup({
  section: { title, time, isCustom, entries },
}: {
  section: DiarySection;
}) {
  const { t } = useTranslation();
  // Each group starts open and keeps its own state, so folding one leaves the others alone. The
  // count and the calories sit in the header and stay visible when the rows are folded away.
  const [isOpen, setOpen] = useState(true);
  return (
    <section aria-label={title} className="border-hairline border-t py-1">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="flex h-8 w-full items-center gap-2 rounded-control"
      >
        <UIcon
          name={isOpen ? 'chevron-down' : 'chevron-right'}
          size={14}
          className="text-foreground-muted"
        />
        <span className="truncate font-semibold">{title}</span>
        {time && <span className="figures text-2xs text-foreground-muted">{time}</span>}
        {isCustom && <Badge variant="info">{t('nutrition.diary.planMeal')}</Badge>}
        <Badge>{entries.length}</Badge>
        <span className="figures ml-auto font-semibold">
          {formatUpTo(entryTotals(entries).calories, 1)} kcal
        </span>
      </button>
      {isOpen && (
        <ul className="pl-5.5">
          {entries.map((entry) => (
            <EntryRow key={entry.id} entry={entry} />
          ))}
        </ul>
      )}
    </section>
  );
}

function EntryRow({ entry }: { entry: NutritionEntryListItem }) {
  const { t } = useTranslation();
  // `||` rather than `??` makes an empty name fall back to the placeholder too.
  const name = entry.foodName || t('nutrition.diary.unknownFood');
  // Optional details in display order. The time is cut to its first five characters, so `08:30:00`
  // becomes `08:30`. Missing or empty parts are filtered out before joining, which avoids stray
  // separators.
  const facts = [
    entry.entryTime?.slice(0, 5),
    formatPortionSize(entry.portionSize),
    enumLabel(t, 'diarySource', entry.source),
  ];
  // A missing value is shown as 0, so it can't be told from a measured 0 here. Rows ask for up to
  // 2 decimals, while the group's header asks for 1; rounded row figures may therefore not add up
  // exactly to the header.
  const figure = (value: number | null) => formatUpTo(value ?? 0, 2);
  return (
    <li className="flex justify-between gap-4 py-1">
      <div className="min-w-0">
        <p className="flex items-center gap-1.5">
          <span title={name} className="truncate">
            {name}
          </span>
          {entry.isFavorite && (
            <UIcon
              name="star"
              size={12}
              label={t('nutrition.diary.favorite')}
              className="text-warning-ink"
            />
          )}
        </p>
        <p className="figures text-2xs text-foreground-muted">
          {facts.filter(Boolean).join(' · ')}
        </p>
        {entry.notes && <p className="text-2xs text-foreground-muted italic">{entry.notes}</p>}
      </div>
      <div className="figures shrink-0 text-right">
        <p>{figure(entry.calories)} kcal</p>
        <p className="text-2xs text-foreground-muted">
          {MACRO_LETTERS.map(([key, letter]) => `${letter}:${figure(entry[key])}g`).join(' ')}
        </p>
      </div>
    </li>
  );
}
