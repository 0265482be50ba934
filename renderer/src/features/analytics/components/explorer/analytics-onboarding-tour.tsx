/*
 * Walks the user through five short steps about the explorer until the tour is dismissed. One
 * index selects the step, and the dots, the back button and the next button all move it. Skipping
 * and finishing end in the same dismiss function, which hides the tour at once and stores a
 * preference that keeps it hidden on later mounts.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { readPreference, writePreference } from '@/lib/preferences';

/**
 * Renaming this key would bring the tour back for users who have already dismissed it.
 */
const STORAGE_KEY = 'analytics_onboarding_dismissed';

/**
 * The order here is the order of the tour. Each key also names the step's title and description
 * under analytics.onboarding.steps, so a new entry needs both texts there.
 */
const STEPS = [
  { key: 'choosePreset', icon: 'bookmark' },
  { key: 'serverComputation', icon: 'server-rack-2' },
  { key: 'readCorrelations', icon: 'chart-line' },
  { key: 'trackTrends', icon: 'chart-line' },
  { key: 'createCustom', icon: 'plus' },
] as const;

export function AnalyticsOnboardingTour() {
  const { t } = useTranslation();
  // The initialiser is a function, so the preference is read once on mount and not on each render.
  // Anything but the stored '1' shows the tour.
  const [isDismissed, setDismissed] = useState(() => readPreference(STORAGE_KEY) === '1');
  // Counts from 0, while the dot labels add 1. At index 2, dots 0 and 1 are dimmed, dot 2 has the
  // full accent colour and dots 3 and 4 are grey.
  const [index, setIndex] = useState(0);
  const step = STEPS[index];
  // The check for a missing step also narrows its type for the markup below. It has to come after
  // the hooks, which must run on each render.
  if (isDismissed || !step) return null;
  const isLast = index === STEPS.length - 1;

  // The state hides the tour now; the preference takes effect when the component next mounts.
  function dismiss(): void {
    setDismissed(true);
    writePreference(STORAGE_KEY, '1');
  }

  return (
    <section
      aria-label={t('analytics.onboarding.gettingStarted')}
      className="flex flex-col gap-3 rounded-card border border-hairline p-4"
    >
      <header className="flex items-center gap-2">
        <UIcon name="school" className="text-foreground-muted" />
        <h2 className="mr-auto font-semibold">{t('analytics.onboarding.gettingStarted')}</h2>
        <div className="flex">
          {STEPS.map(({ key }, each) => (
            <button
              key={key}
              type="button"
              aria-label={t('analytics.onboarding.goToStep', { number: each + 1 })}
              aria-current={each === index ? 'step' : undefined}
              onClick={() => setIndex(each)}
              className="grid size-6 place-items-center rounded-full"
            >
              <span
                className={cn(
                  'size-2 rounded-full',
                  each > index ? 'bg-hairline' : 'bg-accent',
                  each < index && 'opacity-40',
                )}
              />
            </button>
          ))}
        </div>
        <Button
          variant="ghost"
          size="sm"
          aria-label={t('analytics.onboarding.dismissTour')}
          onClick={dismiss}
        >
          {t('analytics.onboarding.skip')}
        </Button>
      </header>
      <div aria-live="polite" className="flex min-h-15 gap-3">
        <span className="grid size-10 shrink-0 place-items-center rounded-control bg-surface-2">
          <UIcon name={step.icon} size={18} />
        </span>
        <div>
          <h3 className="font-medium">{t(`analytics.onboarding.steps.${step.key}.title`)}</h3>
          <p className="text-foreground-muted">
            {t(`analytics.onboarding.steps.${step.key}.description`)}
          </p>
        </div>
      </div>
      <footer className="flex justify-end gap-2">
        {index > 0 && (
          <Button variant="ghost" size="sm" onClick={() => setIndex(index - 1)}>
            {t('common.back')}
          </Button>
        )}
        <Button variant="primary" size="sm" onClick={isLast ? dismiss : () => setIndex(index + 1)}>
          {t(isLast ? 'analytics.onboarding.gotIt' : 'common.next')}
        </Button>
      </footer>
    </section>
  );
}
