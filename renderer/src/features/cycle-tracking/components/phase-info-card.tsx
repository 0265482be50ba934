/*
 * Shows where the client is in the cycle: the phase with its icon and description, the day, and
 * advice on training and nutrition. All of it comes from the `CycleDayInfo` that `getPhaseForDate`
 * works out; the card calculates nothing. A day without a phase still gets a card, with a neutral
 * look and no advice.
 */
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { PHASE_BG_COLORS, PHASE_COLORS, PHASE_ICONS } from '../lib/cycle-looks';
import type { CycleDayInfo } from '../lib/cycle-phase';

export function PhaseInfoCard({ info }: { info: CycleDayInfo }) {
  const { t } = useTranslation();
  // `phase` and `total` can be null independently, so each is checked by itself. Day 3 of a
  // menstruation has a phase even if no cycle length is known. Day 29 of an expected 28 has
  // neither: the length is dropped once passed, and the card counts days since the start.
  const { phase, day, cycleLength: total, isPredicted } = info;
  // The phase is part of several translation keys, so a new phase needs a heading, a description
  // and an advice text for both topics.
  return (
    <div className="flex flex-col gap-4">
      <div className="flex items-start gap-3">
        <span
          className={cn(
            'grid size-10 shrink-0 place-items-center rounded-full',
            phase ? cn(PHASE_BG_COLORS[phase], PHASE_COLORS[phase]) : 'bg-surface-2',
          )}
        >
          <UIcon name={phase ? PHASE_ICONS[phase] : 'help-circle'} size={18} />
        </span>
        <div>
          <div className="flex items-center gap-2">
            <h3 className="font-semibold text-base">
              {t(
                phase
                  ? `cycleTracking.phaseHeading.${phase}`
                  : 'cycleTracking.overview.phaseUnknown',
              )}
            </h3>
            {isPredicted && <Badge>{t('cycleTracking.estimated')}</Badge>}
          </div>
          <p className="figures">
            {total
              ? t('cycleTracking.dayOfCycle', { day, total })
              : t('cycleTracking.daySinceStart', { day })}
          </p>
          <p className="text-foreground-muted">
            {t(
              phase
                ? `cycleTracking.phaseDescription.${phase}`
                : 'cycleTracking.overview.phaseUnknownBody',
            )}
          </p>
        </div>
      </div>
      {phase && (
        <div className="grid grid-cols-2 gap-6">
          {(['training', 'nutrition'] as const).map((topic) => (
            <section key={topic}>
              <h4 className="mb-1 font-semibold">{t(`cycleTracking.advice.${topic}.title`)}</h4>
              <ul className="list-disc pl-4 text-foreground-muted">
                <li>{t(`cycleTracking.advice.${topic}.${phase}`)}</li>
                <li>{t(`cycleTracking.advice.${topic}.always`)}</li>
              </ul>
            </section>
          ))}
        </div>
      )}
    </div>
  );
}
