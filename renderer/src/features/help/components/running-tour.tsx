/*
 * Draws the open tour: a frame around the current step's target and a panel with its text, a
 * client choice and the buttons. useTour owns position and client and performs the moves;
 * useSpotlight turns the step's anchor into a rectangle, or null when there is nothing to frame.
 * Pause, Escape and Finish go through tour.end, which stores the position before it closes the
 * panel.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useSpotlight } from '../hooks/use-spotlight';
import { useTour } from '../hooks/use-tour';
import type { TourPosition } from '../lib/tour-progress';
import { isClientBound, LAST_STEP } from '../lib/tour-steps';

interface RunningTourProps {
  scope: string;
  /**
   * Read only on mounting, because useTour passes it to useState; the parent starts a new run by
   * changing the key.
   */
  from: TourPosition;
  onClose: () => void;
}

/** Not a dialog: the application stays usable beneath the spotlight. */
export function RunningTour({ scope, from, onClose }: RunningTourProps) {
  const { t } = useTranslation();
  const tour = useTour(scope, from, onClose);
  const { step, position, clients, clientId } = tour;
  const needsClient = isClientBound(step.anchor);
  // A client-bound step must not pass undefined, since visibleAnchor would then accept the visible
  // anchor of any client.
  const spotlight = useSpotlight(step.anchor, needsClient ? (clientId ?? '') : undefined);
  const isLast = position === LAST_STEP;
  // The frame lets the pointer through, and its huge box shadow is what darkens the rest of the
  // window. Escape pauses only while the focus is inside the panel, and not if a control in there
  // has already prevented the default. The client choice also appears at the clients step, whose
  // anchor isn't client-bound, so that the steps after it follow the chosen client.
  return (
    <>
      {spotlight && (
        <div
          data-tour-spotlight={step.name}
          style={{
            left: spotlight.x,
            top: spotlight.y,
            width: spotlight.width,
            height: spotlight.height,
          }}
          className="pointer-events-none fixed z-dropdown rounded-card border-2 border-accent-ink shadow-[0_0_0_200vmax_rgb(0_0_0/0.4)]"
        />
      )}
      <section
        aria-label={t('coachTour.launcher.title')}
        onKeyDown={(event) =>
          event.key === 'Escape' && !event.defaultPrevented && tour.end('paused')
        }
        className="fixed bottom-10 left-22 z-dropdown grid w-85 gap-3 rounded-card border border-edge bg-surface-1 p-4 shadow-lg"
      >
        <div aria-live="polite">
          <p className="figures text-2xs text-foreground-subtle">
            {t('coachTour.position', { step: position + 1, total: LAST_STEP + 1 })}
          </p>
          <h2 className="mb-1 font-semibold text-sm">{t(`coachTour.steps.${step.name}.title`)}</h2>
          <p className="text-foreground-muted">{t(`coachTour.steps.${step.name}.text`)}</p>
        </div>
        {(needsClient || step.name === 'clients') && clients.length > 0 && (
          <SearchableSelect
            label={t('coachTour.client')}
            value={clientId}
            onChange={tour.choose}
            options={clients.map(({ id, name, email }) => ({
              value: id,
              label: name,
              hint: email,
            }))}
          />
        )}
        {needsClient && !clientId && !tour.isLoadingClients && (
          <p className="text-foreground-subtle">{t('coachTour.noClient')}</p>
        )}
        <div className="flex gap-2">
          <Button
            variant="ghost"
            size="sm"
            className="mr-auto -ml-2"
            onClick={() => tour.end('paused')}
          >
            {t('coachTour.pause')}
          </Button>
          <Button
            variant="secondary"
            size="sm"
            disabled={position === 0}
            onClick={() => tour.move('back')}
          >
            {t('common.back')}
          </Button>
          <Button
            autoFocus
            size="sm"
            onClick={() => (isLast ? tour.end('complete') : tour.move('next'))}
          >
            {t(isLast ? 'coachTour.finish' : 'common.next')}
          </Button>
        </div>
      </section>
    </>
  );
}
