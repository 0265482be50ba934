/*
 * Shows a client's fitness age, with an explanation that can be unfolded. FitnessAgeDomain fetches
 * the data and passes it to FitnessAgeCard, which first deals with missing consent and then has
 * fitnessAgeTileState turn the payload into finished texts. FitnessAgeTile only arranges those
 * texts and makes no decisions about the figures. The literature reference comes from shared
 * constants, while the age by the second reference comes with the payload.
 */
import {
  FITNESS_AGE_COMPARISON_REFERENCE,
  FITNESS_AGE_PRIMARY_REFERENCE,
  type FitnessAgePayload,
} from '@shared/insights/fitness-age';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { usePackDomain } from '../hooks/use-pack-domain';
import { useTranslate } from '../hooks/use-translate';
import { type FitnessAgeTileState, fitnessAgeTileState } from '../lib/fitness-age-tile-state';
import { n0 } from '../lib/pack-format';
import { consentTexts } from '../lib/translate';
import { Caption, Card, ConsentNotice } from './insights-chrome';
import { PackDomainFallback } from './pack-domain-fallback';

/** Takes no period: how far back a reading counts is the server's rule. */
export function FitnessAgeDomain({ clientId }: { clientId: string }) {
  const t = useTranslate();
  // The client id is part of the query key, so the results of two clients are cached apart. The
  // last argument is false as long as there is no id.
  const query = usePackDomain(
    queryKeys.clients.insightsFitnessAge(clientId),
    () => ipc.analytics.getStaffFitnessAge(clientId),
    Boolean(clientId),
  );
  // Data is checked before anything else, so a result that is already there stays on screen
  // whatever else the query reports. The fallback below is for a query without data, and sits in a
  // card with the same title so that the heading does not jump.
  if (query.data) return <FitnessAgeCard pack={query.data} />;
  return (
    <Card title={t('fitnessAge.title')}>
      <PackDomainFallback query={query} />
    </Card>
  );
}

/**
 * Takes a loaded payload and fetches nothing itself, so it can be used wherever the data is
 * already at hand.
 */
export function FitnessAgeCard({ pack }: { pack: FitnessAgePayload }) {
  const t = useTranslate();
  const { language } = useTranslation().i18n;
  const title = t('fitnessAge.title');
  // Has to come before the tile: a withheld payload says which consent is missing, and the figures
  // are read only after this return.
  if (pack.withheld) {
    return (
      <Card title={title}>
        <ConsentNotice {...consentTexts(t, pack.missing_consent)} />
      </Card>
    );
  }
  return (
    <FitnessAgeTile
      title={title}
      state={fitnessAgeTileState(pack, t, language)}
      info={<FitnessAgeInfo comparisonAge={pack.comparison_age} />}
    />
  );
}

/**
 * The state is either an `empty` text or a set of headline, meta and optional trend. The `in` test
 * looks for the property itself, which also lets TypeScript narrow the type.
 */
function FitnessAgeTile({
  title,
  state,
  info,
}: {
  title: string;
  state: FitnessAgeTileState;
  /**
   * Rendered only beside a figure. In the empty state the element is not placed, so FitnessAgeInfo
   * does not run at all.
   */
  info?: ReactNode;
}) {
  return (
    <Card title={title}>
      {'empty' in state ? (
        <p className="text-foreground-muted">{state.empty}</p>
      ) : (
        <div className="-mt-2 flex flex-col gap-1">
          <p className="figures font-semibold text-lg">{state.headline}</p>
          <Caption>{state.meta}</Caption>
          {state.trend && <p className="figures text-2xs text-foreground-muted">{state.trend}</p>}
          {info}
        </div>
      )}
    </Card>
  );
}

/**
 * Uses the browser's own details element, which remembers whether it is open without any React
 * state.
 */
function FitnessAgeInfo({ comparisonAge }: { comparisonAge: number }) {
  const t = useTranslate();
  const { language } = useTranslation().i18n;
  const { citation, year, country, n, url } = FITNESS_AGE_PRIMARY_REFERENCE;
  // Turns a region code into a name in the current language, so the constant can hold the code
  // alone: “DE” gives “Germany” or “Deutschland”. A malformed code would throw a RangeError while
  // rendering.
  const countryName = new Intl.DisplayNames(language, { type: 'region' }).of(country);
  return (
    <details className="text-2xs">
      <summary className="flex w-fit cursor-pointer items-center gap-1 rounded-sm font-medium">
        <UIcon name="info" size={12} />
        {t('fitnessAge.infoTitle')}
      </summary>
      <div className="mt-2 flex flex-col gap-2 text-foreground-muted">
        <p>{t('fitnessAge.infoWhat')}</p>
        <p>
          {t('fitnessAge.infoReference', {
            name: citation,
            year: String(year),
            country: countryName,
            n: n0(n),
          })}
        </p>
        <p>{t('fitnessAge.infoSpan')}</p>
        <p>
          {t('fitnessAge.infoComparison', {
            name: FITNESS_AGE_COMPARISON_REFERENCE.citation,
            age: comparisonAge,
          })}
        </p>
        <p className="select-text break-all">{url}</p>
      </div>
    </details>
  );
}
