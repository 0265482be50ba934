/*
 * Edits the repeating part of a rule: the interval, the frequency and the days or months that go
 * with it. The frequency decides which controls follow: weekdays for weekly, `MonthlyDays` for
 * monthly, months for yearly and none for daily. Every edit hands a complete new rule to
 * `onChange`, while a switch of the monthly mode goes to `onShow`, as it changes the controls
 * before any day is picked.
 */
import { useTranslation } from 'react-i18next';
import { FREQ_OPTIONS, MONTH_NUMBERS, type RRuleState } from '@/lib/rrule/rrule-utils';
import { CustomSelect } from '../custom-select';
import { EditorSection } from './editor-section';
import { MonthlyDays } from './monthly-days';
import { changeFrequency, toggleMonth, toggleWeekday } from './rule-edits';
import { ToggleChip } from './toggle-chip';
import { WeekdayChips } from './weekday-chips';
import { WholeNumberField } from './whole-number-field';

interface RhythmProps {
  rule: RRuleState;
  /**
   * Takes a rule that was really edited. The rule passed in is not mutated; each control builds a
   * copy.
   */
  onChange: (rule: RRuleState) => void;
  /** Shows other controls for the same rule. */
  onShow: (rule: RRuleState) => void;
}

/** How often, and on which days of the week, the month or the year. */
export function Rhythm({ rule, onChange, onShow }: RhythmProps) {
  const { t } = useTranslation();
  // The unit agrees with the interval: "week" for 1, "weeks" for 3.
  const forms = rule.interval === 1 ? 'freqSingular' : 'freqPlural';
  return (
    <>
      <div className="flex items-center gap-2">
        <span className="text-foreground-muted">{t('rrule.every')}</span>
        <WholeNumberField
          aria-label={t('rrule.interval')}
          max={999}
          value={rule.interval}
          onChange={(interval) => onChange({ ...rule, interval })}
        />
        <CustomSelect
          aria-label={t('rrule.frequency')}
          className="w-28"
          options={FREQ_OPTIONS.map(({ value }) => ({
            value,
            label: t(`rrule.${forms}.${value}`),
          }))}
          value={rule.freq}
          onChange={(chosen) => {
            // The lookup turns the chosen value back into a known frequency. `changeFrequency`
            // then clears days and months but keeps interval and end: FREQ=DAILY;INTERVAL=3 set to
            // weeks becomes FREQ=WEEKLY;INTERVAL=3.
            const option = FREQ_OPTIONS.find(({ value }) => value === chosen);
            // Chosen once more it must not take the selected days away.
            if (option && chosen !== rule.freq) onChange(changeFrequency(rule, option.value));
          }}
        />
      </div>
      {rule.freq === 'weekly' && (
        <EditorSection title={t('rrule.onDays')}>
          <WeekdayChips
            selected={rule.byWeekday}
            onPick={(weekday) => onChange(toggleWeekday(rule, weekday))}
          />
        </EditorSection>
      )}
      {rule.freq === 'monthly' && (
        <MonthlyDays
          rule={rule}
          onModeChange={(monthlyMode) => onShow({ ...rule, monthlyMode })}
          onChange={onChange}
        />
      )}
      {rule.freq === 'yearly' && (
        <EditorSection title={t('rrule.inMonths')}>
          <div className="grid grid-cols-6 gap-1">
            {MONTH_NUMBERS.map((month) => (
              <ToggleChip
                key={month}
                className="px-0"
                selected={rule.byMonth.includes(month)}
                onClick={() => onChange(toggleMonth(rule, month))}
              >
                {t(`rrule.monthShort.${month}`)}
              </ToggleChip>
            ))}
          </div>
        </EditorSection>
      )}
    </>
  );
}
