/*
 * Lays out a sleep block as a list: a row per component, then the sleep debt. A component that is
 * still calibrating gets a short line with the number of values it needs, and any other gets its
 * value, the basis for it, its placement and a bar. `valueText` and `basisText` choose the wording
 * by the kind of component, because the same number fields hold a spread, a share or a duration
 * depending on it.
 */
import { isOneOf } from '@shared/core/guards';
import {
  type InsightsSleepBlock,
  type InsightsSleepComponent,
  SLEEP_COMPONENT_CONSISTENCY,
  SLEEP_COMPONENT_EFFICIENCY,
  SLEEP_REFERENCE_GOAL,
  SLEEP_STATE_CALIBRATING,
} from '@shared/insights/recovery';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { TrackBar } from '@/components/charts';
import { formatFixed } from '@/lib/format';
import {
  formatClockMinutes,
  formatSleepMinutes,
  sleepBandDistinguishable,
  sleepComponentFill,
  sleepDisplayDecimals,
} from '../../lib/sleep-rows';
import { SleepDebtRow } from './sleep-debt-row';
import { SleepRow } from './sleep-row';

/**
 * The states that can be put into words as a placement. The check against this list also narrows
 * the type, so that the state can be used in a translation key.
 */
const PLACEMENTS = ['above', 'inside', 'below'] as const;

/** Duration, consistency, efficiency and debt. They are never combined into one figure. */
export function SleepPerformanceRows({ block }: { block: InsightsSleepBlock }) {
  // Keeps an empty list out of the page. If only the debt is absent, `SleepDebtRow` itself draws
  // nothing.
  if (block.components.length === 0 && !block.debt.present) return null;
  return (
    <ul
      data-sleep-rows
      className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,340px),1fr))] gap-x-6 gap-y-3"
    >
      {block.components.map((c) => (
        <SleepComponentRow key={c.component} c={c} block={block} />
      ))}
      <SleepDebtRow debt={block.debt} />
    </ul>
  );
}

interface SleepComponentRowProps {
  c: InsightsSleepComponent;
  block: InsightsSleepBlock;
}

function valueText(c: InsightsSleepComponent, t: TFunction): string {
  // Decided before the unit is looked at, because consistency is worded as a spread and not as a
  // duration. A value of 42.6 reads as 43 minutes.
  if (c.component === SLEEP_COMPONENT_CONSISTENCY) {
    return t('clients.insightsPack.schlaf.spread', { minutes: Math.round(c.value) });
  }
  return c.unit === 'pct'
    ? `${formatFixed(c.value, sleepDisplayDecimals(c))} %`
    : formatSleepMinutes(c.value);
}

function basisText({ c, block }: SleepComponentRowProps, t: TFunction): string {
  if (c.component === SLEEP_COMPONENT_EFFICIENCY) {
    return t('clients.insightsPack.schlaf.basis.efficiency');
  }
  // The reference is a time of day here, so it is formatted as a clock time, while the duration
  // below formats the same field as a length of time.
  if (c.component === SLEEP_COMPONENT_CONSISTENCY) {
    return t('clients.insightsPack.schlaf.basis.consistency', {
      clock: formatClockMinutes(c.reference),
      used: c.values_used,
      window: block.consistency_nights,
    });
  }
  // Any reference kind other than the goal is worded as the median.
  const reference = c.reference_kind === SLEEP_REFERENCE_GOAL ? 'refGoal' : 'refMedian';
  return t('clients.insightsPack.schlaf.basis.duration', {
    value: formatSleepMinutes(c.reference),
    reference: t(`clients.insightsPack.schlaf.${reference}`),
  });
}

function SleepComponentRow(props: SleepComponentRowProps) {
  const { c } = props;
  const { t } = useTranslation();
  // A component without a translation shows its own identifier instead of the translation key.
  const name = t(`clients.insightsPack.schlaf.row.${c.component}`, { defaultValue: c.component });
  if (c.state === SLEEP_STATE_CALIBRATING) {
    // At least 1, so that a row that is still calibrating doesn't say that nothing more is needed.
    // As `count` it also selects the singular or plural text.
    const count = Math.max(1, c.values_needed);
    return (
      <li className="flex justify-between gap-3">
        <span title={name} className="truncate font-medium">
          {name}
        </span>
        <span className="shrink-0 text-foreground-subtle">
          {t('clients.insightsPack.schlaf.calibrating', { count })}
        </span>
      </li>
    );
  }
  // The placement is left out when the state isn't one of the three or when
  // `sleepBandDistinguishable` says no. The value and its bar are shown regardless.
  const placement = isOneOf(PLACEMENTS, c.state) && sleepBandDistinguishable(c) ? c.state : null;
  return (
    <SleepRow
      label={name}
      value={valueText(c, t)}
      basis={basisText(props, t)}
      state={placement && t(`clients.insightsPack.schlaf.state.${placement}`)}
    >
      <TrackBar
        fraction={sleepComponentFill(c)}
        ariaLabel={t('clients.insightsPack.schlaf.rowAria', { name })}
      />
    </SleepRow>
  );
}
