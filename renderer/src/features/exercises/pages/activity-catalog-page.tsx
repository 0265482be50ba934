/*
 * Shows the activity types as cards, grouped by family and narrowed by a search text. The search
 * and the marked card are one state that starts from the page's params, so opening a hit empties
 * the search and marks its card. Typing changes both together and drops the mark. A map of card
 * elements lets an effect scroll to the card of the hit after rendering.
 */
import {
  activityFamilyGroups,
  activityMetricKeys,
  catalogLanguage,
} from '@shared/training/activity-catalogue';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, EmptyState, PageHeader, SearchInput } from '@/components/ui';
import type { PageProps } from '@/features/contribution';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import { enumLabel } from '@/lib/enum-label';

/** The read-only reference of activity types. A search hit opens it at `activityType`. */
export function ActivityCatalogPage({ params }: PageProps) {
  const { t, i18n } = useTranslation();
  const language = catalogLanguage(i18n.language);
  // Both values belong together: a search text left from before could filter out the very card
  // that a new hit wants to mark.
  const [{ search, marked }, change] = useStateFromParams(params, ({ activityType }) => ({
    search: '',
    marked: activityType,
  }));
  // React calls a card's ref with null when the card goes away, so a type that the search has
  // hidden keeps its key with null as its value. That is why the scrolling below uses optional
  // access.
  const cards = useRef(new Map<string, HTMLElement | null>());
  // The effect depends on the params object and not on its activityType. Opening the same hit
  // twice brings an equal type in a new object, and the page must scroll again. It does not depend
  // on the search, so typing never moves the list.
  useEffect(() => {
    if (params.activityType)
      cards.current.get(params.activityType)?.scrollIntoView({ block: 'center' });
  }, [params]);

  // The groups are already filtered here, so the count, the empty state and the sections below
  // agree with each other.
  const groups = activityFamilyGroups(language, search);
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        variant="compact"
        className="px-6"
        icon="run"
        title={t('workouts.activityCatalog.title')}
        subtitle={t('workouts.activityCatalog.subtitle')}
      />
      <div className="flex items-center gap-3 px-6 py-4">
        <SearchInput
          value={search}
          placeholder={t('workouts.activity.searchTypes')}
          className="max-w-80 flex-1"
          onChange={(text) => change({ search: text, marked: undefined })}
        />
        <p aria-live="polite" className="figures text-foreground-muted">
          {t('workouts.activityCatalog.count', {
            count: groups.flatMap(({ types }) => types).length,
          })}
        </p>
      </div>
      <div className="gutter min-h-0 flex-1 overflow-y-auto pr-4 pl-6">
        {groups.length === 0 && (
          <EmptyState
            icon="run"
            title={t('workouts.activity.noTypesFound')}
            description={t('workouts.activity.noTypesFoundDesc')}
            className="py-12"
          />
        )}
        {groups.map(({ family, types }) => (
          <section key={family} className="mb-6">
            <h2 className="mb-2 font-semibold">{enumLabel(t, 'activityFamily', family)}</h2>
            <ul className="grid grid-cols-[repeat(auto-fill,minmax(min(320px,100%),1fr))] gap-3">
              {types.map(({ key, tier, [language]: name }) => (
                <li
                  key={key}
                  ref={(card) => void cards.current.set(key, card)}
                  aria-current={key === marked}
                  className="rounded-card border border-hairline p-3 aria-[current=true]:border-accent-ink aria-[current=true]:bg-accent-surface"
                >
                  <div className="flex items-center justify-between gap-2">
                    <h3 title={name} className="truncate font-medium">
                      {name}
                    </h3>
                    <Badge variant={key === marked ? 'accent' : 'muted'}>
                      {enumLabel(t, 'activityTier', tier)}
                    </Badge>
                  </div>
                  <p className="mt-1 text-2xs text-foreground-muted">
                    {t('workouts.activity.tracksMetrics', {
                      metrics: activityMetricKeys(key)
                        .map((metric) => enumLabel(t, 'metricField', metric))
                        .join(', '),
                    })}
                  </p>
                </li>
              ))}
            </ul>
          </section>
        ))}
      </div>
    </div>
  );
}
