/*
 * Explains in a popover how churn scores come about. ChurnWhyButton goes through the factors, the
 * levels, the minimum of data and the cap; FactorRule turns the tiers of a factor into one line,
 * and Rule sets each line under a heading. ChurnInsufficientDataNote is shared with the churn
 * table, so both places give the same reason for a missing score.
 */
import {
  CHURN_FACTOR_KEYS,
  CHURN_FACTORS,
  CHURN_LEVELS,
  CHURN_MIN_DATA,
  CHURN_SCORE_CALIBRATED,
  CHURN_SCORE_CAP,
  type ChurnFactorSpec,
} from '@shared/sdk/schema/churn';
import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { PopoverCard } from '@/components/ui/popover-card';
import { UIcon } from '@/components/ui/uicon';
import { churnLevelLabel, unitName } from '../lib/churn';

/** Opens the whole rule set. Every number in it comes from the contract that the server scores by. */
export function ChurnWhyButton() {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  // Ties the popover to the button, which it takes as its anchor.
  const buttonRef = useRef<HTMLButtonElement>(null);

  // The rules are built only while the popover is open. CHURN_SCORE_CALIBRATED chooses the closing
  // sentence, so both text keys have to exist.
  return (
    <>
      <Button
        ref={buttonRef}
        variant="ghost"
        size="sm"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <UIcon name="help-circle" size={14} />
        {t('analytics.churn.why.button')}
      </Button>
      {isOpen && (
        <PopoverCard
          anchorRef={buttonRef}
          onClose={() => setOpen(false)}
          maxHeight={600}
          aria-label={t('analytics.churn.why.title')}
          className="w-110 space-y-2 p-4"
        >
          <h2 className="font-semibold text-sm">{t('analytics.churn.why.title')}</h2>
          {CHURN_FACTOR_KEYS.map((key) => (
            <FactorRule key={key} spec={CHURN_FACTORS[key]} />
          ))}
          <Rule title={t('analytics.churn.why.levels')}>
            {CHURN_LEVELS.map(({ key, minScore }) =>
              t('analytics.churn.why.level', { level: churnLevelLabel(key, t), minScore }),
            ).join(' · ')}
          </Rule>
          <Rule title={churnLevelLabel(CHURN_MIN_DATA.levelKey, t)}>
            <ChurnInsufficientDataNote />
          </Rule>
          <p className="text-2xs text-foreground-muted">
            {t('analytics.churn.why.cap', { cap: CHURN_SCORE_CAP })}{' '}
            {t(`analytics.churn.why.${CHURN_SCORE_CALIBRATED ? 'calibrated' : 'uncalibrated'}`)}
          </p>
        </PopoverCard>
      )}
    </>
  );
}

/**
 * Returns plain text, which fits into the paragraph of Rule as well as into a table cell. The
 * count goes to unitName too, so that the unit can agree with the number.
 */
export function ChurnInsufficientDataNote() {
  const { t } = useTranslation();
  return t('analytics.churn.insufficientNote', {
    floor: CHURN_MIN_DATA.count,
    unit: unitName(CHURN_MIN_DATA.unit, CHURN_MIN_DATA.count, t),
  });
}

function FactorRule({ spec }: { spec: ChurnFactorSpec }) {
  const { t } = useTranslation();
  // A flag has no threshold to name, only points. For other shapes the direction is the text key:
  // tiers of 7 with 10 points and 14 with 20 points become two texts, later joined by a dot in the
  // order of the spec.
  const tiers = spec.tiers.map(({ at, points }) =>
    spec.shape === 'flag'
      ? t('analytics.churn.why.flag', { points })
      : t(`analytics.churn.why.${spec.direction}`, {
          at,
          unit: unitName(spec.unit, at, t),
          points,
        }),
  );
  return (
    <Rule title={t(spec.textKey)} note={t(`analytics.churn.why.shape.${spec.shape}`)}>
      {tiers.join(' · ')}
    </Rule>
  );
}

/**
 * The children end up in a paragraph, so callers should pass text and no block elements.
 */
function Rule({ title, note, children }: { title: string; note?: string; children: ReactNode }) {
  return (
    <div>
      <h3 className="font-medium">
        {title} <span className="font-normal text-2xs text-foreground-muted">{note}</span>
      </h3>
      <p className="text-2xs text-foreground-muted">{children}</p>
    </div>
  );
}
