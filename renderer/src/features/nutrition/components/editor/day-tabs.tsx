/*
 * Renders the tabs for the days of a draft and words each label by the kind of place the day has:
 * weekday, calendar date, every day or a numbered day. Selection stays with the parent; `value`,
 * `panelId` and `onChange` pass straight through to the strip.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { weekdayNames } from '@/components/ui/calendar-names';
import { TabStrip } from '@/components/ui/tabs';
import { formatCalendarDate } from '@/lib/format';
import type { DayPlace, DraftDay } from '../../lib/editor-draft';

interface DayTabsProps {
  days: readonly DraftDay[];
  value: string;
  panelId: string;
  onChange: (key: string) => void;
}

export function DayTabs({ days, ...strip }: DayTabsProps) {
  const { t, i18n } = useTranslation();
  // Depends on the language, so the names are rebuilt when the user switches it.
  const weekdays = useMemo(() => weekdayNames(i18n.language, 'long'), [i18n.language]);

  // Handles the two kinds with their own data first, then `root`; whatever remains is a numbered
  // day. A weekday index outside the list gives an empty label rather than `undefined`.
  function labelOf(place: DayPlace): string {
    if (place.kind === 'weekday') return weekdays[place.index] ?? '';
    if (place.kind === 'dated') return formatCalendarDate(place.date);
    return place.kind === 'root'
      ? t('nutrition.templateEditor.everyDay')
      : t('nutrition.templateEditor.dayNumber', { number: place.number });
  }

  return (
    <div className="-mb-px overflow-x-auto overflow-y-hidden">
      <TabStrip
        {...strip}
        aria-label={t('nutrition.templateEditor.days')}
        tabs={days.map(({ key, place }) => ({
          id: key,
          label: labelOf(place),
          ...(place.kind === 'dated' && { icon: 'calendar' as const }),
        }))}
        className="border-transparent"
      />
    </div>
  );
}
