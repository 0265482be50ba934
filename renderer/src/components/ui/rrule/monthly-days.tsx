/*
 * Lets a monthly rule be set either by numbered days in a grid or by one nth weekday, whichever
 * `monthlyMode` says. Switching between the two goes through `onModeChange`, apart from
 * `onChange`, because the mode alone picks no day yet. Picks are turned into a whole new rule by
 * the helpers in `rule-edits`, which clear the days of the other kind.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type MonthlyMode, ORDINAL_VALUES, type RRuleState } from '@/lib/rrule/rrule-utils';
import { CustomSelect } from '../custom-select';
import { Segments } from '../segments';
import { pickNthWeekday, toggleMonthDay } from './rule-edits';
import { ToggleChip } from './toggle-chip';
import { WeekdayChips } from './weekday-chips';

const MONTH_DAYS = Array.from({ length: 31 }, (_, index) => index + 1);

interface MonthlyDaysProps {
  rule: RRuleState;
  onModeChange: (mode: MonthlyMode) => void;
  onChange: (rule: RRuleState) => void;
}

/** Days of the month by their number, or one weekday such as the first Tuesday. */
export function MonthlyDays({ rule, onModeChange, onChange }: MonthlyDaysProps) {
  const { t } = useTranslation();
  const modes: readonly { value: MonthlyMode; label: string }[] = [
    { value: 'byMonthDay', label: t('rrule.dayOfMonth') },
    { value: 'byWeekday', label: t('rrule.dayOfWeek') },
  ];
  return (
    <div className="flex flex-col gap-3">
      <div>
        <Segments
          aria-label={t('rrule.onDays')}
          options={modes}
          value={rule.monthlyMode}
          onChange={onModeChange}
        />
      </div>
      {rule.monthlyMode === 'byWeekday' ? (
        <NthWeekday rule={rule} onChange={onChange} />
      ) : (
        <div className="grid grid-cols-7 gap-1">
          {MONTH_DAYS.map((day) => (
            <ToggleChip
              key={day}
              className="figures px-0"
              selected={rule.byMonthDay.includes(day)}
              onClick={() => onChange(toggleMonthDay(rule, day))}
            >
              {day}
            </ToggleChip>
          ))}
        </div>
      )}
    </div>
  );
}

function NthWeekday({ rule, onChange }: Pick<MonthlyDaysProps, 'rule' | 'onChange'>) {
  const { t } = useTranslation();
  // Plain weekdays have no ordinal and are skipped. Of several nth weekdays the first counts:
  // 1MO,3MO shows as the first Monday.
  const picked = rule.byDayEntries.find((entry) => entry.ordinal);
  // Holds the choice while no weekday is picked, since the rule has no place for an ordinal alone.
  const [ordinal, setOrdinal] = useState(picked?.ordinal ?? 1);
  // The rule wins over the remembered choice. An ordinal that is not on offer, such as the 5 of
  // 5TU, is still seen through the placeholder, as "5.".
  const shown = picked?.ordinal ?? ordinal;
  return (
    <div className="flex flex-col gap-2">
      <CustomSelect
        aria-label={t('rrule.whichOne')}
        className="w-28"
        options={ORDINAL_VALUES.map((value) => ({
          value: String(value),
          label: t(`rrule.ordinalChoice.${value}`),
        }))}
        value={String(shown)}
        placeholder={`${shown}.`}
        onChange={(value) => {
          const nth = Number(value);
          setOrdinal(nth);
          // Without a weekday there is nothing to emit yet; `onPick` uses the ordinal later.
          // Choosing the shown one again must not cut 1MO,3MO down to 1MO.
          if (picked && nth !== shown) onChange(pickNthWeekday(rule, picked.weekday, nth));
        }}
      />
      <WeekdayChips
        selected={picked ? [picked.weekday] : []}
        onPick={(weekday) =>
          weekday !== picked?.weekday && onChange(pickNthWeekday(rule, weekday, shown))
        }
      />
    </div>
  );
}
