/*
 * Renders the line above the plot: title, legend, lead-in and trail-out times, warnings and the
 * expand toggle. What appears follows from the model and the density plan; no state is held here.
 * The toggle arrives as a finished node, since its expanded flag lives with the caller. The legend
 * swatches reuse the plot's own class strings, so a change of look there carries over.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatRest } from '../../lib/session-detail-format';
import type { TimelineDensityPlan } from '../../lib/timeline-layout';
import type { SessionTimelineModel } from '../../lib/timeline-model';
import { HATCH, REST_FILL } from './timeline-plot';

/**
 * Pairs of name and swatch classes. The name is the key and completes two translation keys, so it
 * needs a text under both legend and legendTitle.
 */
const LEGEND = [
  ['set', 'w-0.75 rounded-full bg-accent'],
  ['rest', `w-4 ${REST_FILL}`],
  ['transition', `w-4 ${HATCH}`],
] as const;

interface TimelineHeaderProps {
  model: SessionTimelineModel;
  plan: TimelineDensityPlan;
  toggle: ReactNode;
}

export function TimelineHeader({ model, plan, toggle }: TimelineHeaderProps) {
  const { t } = useTranslation();
  // Each side selects a model field, leadIn reading leadInSec. A zero or missing duration becomes
  // an empty array, which flatMap removes, so a lone trail-out is shown without a separator.
  const margins = (['leadIn', 'trailOut'] as const).flatMap((side) => {
    const seconds = model[`${side}Sec`];
    return seconds
      ? t(`clients.sessionDetail.timeline.${side}`, { duration: formatRest(seconds) })
      : [];
  });
  return (
    <header className="mb-1 flex flex-wrap items-center gap-x-3">
      <h4 className="flex items-center gap-1.5 font-medium text-foreground">
        <UIcon name="stopwatch" size={12} />
        {t('clients.sessionDetail.timeline.title')}
      </h4>
      {plan.showLegend &&
        LEGEND.map(([name, look]) => (
          <span
            key={name}
            title={t(`clients.sessionDetail.timeline.legendTitle.${name}`)}
            className="flex items-center gap-1.5"
          >
            <span className={cn('h-2.5', look)} />
            {t(`clients.sessionDetail.timeline.legend.${name}`)}
          </span>
        ))}
      <span
        title={t('clients.sessionDetail.timeline.headTailNote')}
        className="ml-auto text-foreground-subtle"
      >
        {margins.join(' · ')}
      </span>
      {model.unplacedSetCount > 0 && (
        <span className="text-warning-ink">
          {t('clients.sessionDetail.timeline.unplaced', { count: model.unplacedSetCount })}
        </span>
      )}
      {plan.hiddenLaneCount > 0 && (
        <span className="text-warning-ink">
          {t('clients.sessionDetail.timeline.hiddenLanes', { count: plan.hiddenLaneCount })}
        </span>
      )}
      {toggle}
    </header>
  );
}

export function TimelineToggle({
  expanded,
  onToggle,
}: {
  /**
   * Controlled by the caller: a click only calls onToggle, and the look changes once this prop
   * does.
   */
  expanded: boolean;
  onToggle: () => void;
}) {
  const { t } = useTranslation();
  // Names what a click will do, not the current state, which aria-expanded reports. The same word
  // selects both the label and its tooltip.
  const action = expanded ? 'collapse' : 'expand';
  return (
    <button
      type="button"
      aria-expanded={expanded}
      title={t(`clients.sessionDetail.timeline.${action}Title`)}
      onClick={onToggle}
      className="flex items-center gap-1 rounded-inner hover:text-foreground"
    >
      {t(`clients.sessionDetail.timeline.${action}`)}
      <UIcon name={expanded ? 'chevron-up' : 'chevron-down'} size={12} />
    </button>
  );
}
