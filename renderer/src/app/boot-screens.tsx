/*
 * Provides the full-page screens for when the normal page cannot be shown: waiting at the start, a
 * failed start and a broken frame. They share one centred layout and take what they need through
 * props, so none of them reads the state of the start itself.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ErrorState } from '@/components/ui/error-state';
import { Spinner } from '@/components/ui/spinner';
import { UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';

export const Centred = ({
  as: Place = 'main',
  className,
  children,
}: {
  /**
   * Received as `Place` because JSX treats only a capitalised name as a component variable; a
   * lower-case one would become a literal tag.
   */
  as?: 'main' | 'div';
  className?: string;
  children: ReactNode;
}) => (
  <Place
    className={cn('flex h-full flex-col items-center justify-center gap-4 text-center', className)}
  >
    {children}
  </Place>
);

export const Brand = () => (
  <>
    <img src="./logo.svg" alt={BRAND_CONFIG.appName} className="size-14" />
    <h1 className="font-semibold text-lg">{BRAND_CONFIG.appName}</h1>
  </>
);

export function BootSplash({ phase }: { phase: 'checking' | 'syncing' }) {
  const { t } = useTranslation();
  // The same text labels the spinner and stands below it, so both change together with the phase.
  const text = t(phase === 'syncing' ? 'boot.syncingData' : 'boot.connecting');
  return (
    // No `main`, for which a test waits before it presses the first key.
    <Centred as="div">
      <Brand />
      <Spinner label={text} />
      <p className="text-2xs text-foreground-muted">{text}</p>
    </Centred>
  );
}

/**
 * `message` is shown as it comes, so the caller has to pass text that is already translated and
 * fit for users.
 */
export function BootError({ message, onRetry }: { message: string; onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <Centred>
      <UIcon name="flag" size={48} className="text-foreground-muted" />
      <h1 className="font-semibold text-base">{t('boot.connectionError')}</h1>
      <p className="max-w-100 text-pretty text-foreground-muted">{message}</p>
      <Button onClick={onRetry}>{t('common.retry')}</Button>
    </Centred>
  );
}

/** The frame itself has thrown, so there is no page left to keep. */
export function BrokenWindow() {
  // Reloading discards all state in memory and runs the page's start afresh, instead of drawing
  // again from the state that led to the failure.
  const { t } = useTranslation();
  return (
    <Centred>
      <ErrorState
        title={t('boot.brokenPage')}
        retryLabel={t('boot.reload')}
        onRetry={() => window.location.reload()}
      />
    </Centred>
  );
}
