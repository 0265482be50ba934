/*
 * Lets the user choose how a series ends and shows the field which that choice needs: a date, a
 * number of times, or none. The rule belongs to the caller, and nothing is kept here. A new date
 * or count goes out as a copy of the whole rule, while a new kind of end goes out alone through
 * its own callback.
 */
import { useTranslation } from 'react-i18next';
import type { EndType, RRuleState } from '@/lib/rrule/rrule-utils';
import { DateTimeInput } from '../date-time-input';
import { Segments } from '../segments';
import { Caption } from './editor-section';
import { WholeNumberField } from './whole-number-field';

interface SeriesEndProps {
  rule: RRuleState;
  /**
   * Takes the count away as a choice, unless the rule has one already.
   */
  hasBegun: boolean;
  /**
   * Gets the bare kind of end, so the caller works out the rule that follows from it.
   */
  onEndTypeChange: (endType: EndType) => void;
  onChange: (rule: RRuleState) => void;
}

export function SeriesEnd({ rule, hasBegun, onEndTypeChange, onChange }: SeriesEndProps) {
  const { t } = useTranslation();
  // A begun rule with a count of 7 keeps all three choices, so its own end stays visible as
  // selected; with a count of 0 or none it gets two.
  const ends: readonly { value: EndType; label: string }[] = [
    { value: 'never', label: t('rrule.endNever') },
    { value: 'until', label: t('rrule.endOnDate') },
    // Times count from the first day: seven of them, chosen weeks later, are over already.
    ...(hasBegun && !rule.count ? [] : [{ value: 'count', label: t('rrule.endAfter') } as const]),
  ];
  return (
    <div>
      <Caption>{t('rrule.ends')}</Caption>
      <div className="flex flex-wrap items-center gap-2">
        <Segments
          aria-label={t('rrule.ends')}
          options={ends}
          value={rule.endType}
          onChange={onEndTypeChange}
        />
        {rule.endType === 'until' && (
          <DateTimeInput
            type="date"
            aria-label={t('common.dateRange.to')}
            value={rule.until}
            onChange={(until) => onChange({ ...rule, until })}
            className="figures w-auto"
          />
        )}
        {rule.endType === 'count' && (
          <>
            <WholeNumberField
              aria-label={t('rrule.endCount')}
              value={rule.count || null}
              onChange={(count) => onChange({ ...rule, count })}
            />
            <span className="text-foreground-muted">
              {t('rrule.times', { count: rule.count ?? 0 })}
            </span>
          </>
        )}
      </div>
    </div>
  );
}
