/*
 * Shows what a client ate against the plan: gauges for energy and logged days, bars for the
 * macros, and a table by meal type. The comparison cards arrive through props, while macros, meal
 * groups and plan targets come from a scoped read that also takes the active energy of the
 * nutrition card. The outer component judges whether enough days are logged and fills the table;
 * the inner one draws the gauges and bars from both sources. Either comparison card may be absent,
 * and the figures then fall back to null or zero.
 */
import type {
  AdherenceComparisonCard,
  NutritionComparisonCard,
} from '@shared/activity/comparison-rail';
import { useTranslation } from 'react-i18next';
import { BandBar, DayGauge, PercentGauge, UIcon } from '@/components/ui';
import { MEAL_TYPE_COLORS, MEAL_TYPE_ICONS } from '@/features/nutrition/lib/meal-type-look';
import { NO_VALUE } from '@/lib/format';
import { formatNumber } from '@/lib/period-captions';
import { combineReads } from '@/lib/query/read-state';
import {
  type DomainNutritionData,
  type DomainScope,
  useDomainNutrition,
} from '../../hooks/use-domain-data';
import { dataSufficiency } from '../../lib/domain-summary';
import { Note, noRateText } from '../figures';
import { DomainCard, type DomainFrameProps, DomainTable } from './domain-card';

/**
 * Counts logged days, not meals or entries.
 */
const MIN_LOGGED_DAYS = 3;

/**
 * Each name serves as a key of `compared`, as the stem of a plan target such as `protein_g`, and
 * as part of a translation key. A new macro needs all three.
 */
const MACROS = ['protein', 'carbs', 'fat'] as const;
/**
 * Each id is at once a property of the meal group, a column id and the end of a translation key.
 * Their order here is the order of the columns.
 */
const MEAL_FIGURES = ['entryCount', 'loggedDays', 'avgCaloriesPerLoggedDay', 'sharePct'] as const;

interface NutritionComparison {
  nutrition: NutritionComparisonCard | undefined;
  adherence: AdherenceComparisonCard | undefined;
}

export function NutritionDomainCard({
  scope,
  nutrition,
  adherence,
  ...frame
}: NutritionComparison & DomainFrameProps & { scope: DomainScope }) {
  const { t, i18n } = useTranslation();
  const data = useDomainNutrition(scope, nutrition?.activeEnergy);
  // Takes the logged days of the scoped read, whereas the note under the gauges takes its days
  // from the comparison card.
  const state = dataSufficiency(data.macros.loggedDays, MIN_LOGGED_DAYS);
  // The figure columns test for `null` and not for falsiness, so a real 0 is still printed. The
  // percent sign is added for `sharePct` alone.
  return (
    <DomainCard
      {...frame}
      read={combineReads(frame.read, data)}
      icon="cutlery"
      title={t('clients.domains.nutrition.title')}
      visual={<NutritionVisual nutrition={nutrition} adherence={adherence} data={data} />}
      sufficiency={{
        state,
        label: t('clients.domains.nutrition.needsDays', { count: state.missing }),
      }}
      caveat={data.planUnresolved ? t('clients.cockpit.compare.targetUnresolved') : undefined}
      links={['nutritionDiary', 'nutritionPlan']}
    >
      <DomainTable
        rows={data.mealGroups}
        rowKey={({ mealType }) => mealType}
        empty={t('clients.cockpit.compare.noNutritionLogs')}
        columns={({ text, figure }) => [
          text('meal', t('clients.domains.nutrition.col.meal'), ({ mealType }) => (
            <span className="flex items-center gap-2">
              <UIcon
                name={MEAL_TYPE_ICONS[mealType]}
                size={14}
                className={MEAL_TYPE_COLORS[mealType]}
              />
              {t(`nutrition.mealType.${mealType}`)}
            </span>
          )),
          ...MEAL_FIGURES.map((id) =>
            figure(
              id,
              t(`clients.domains.nutrition.col.${id}`),
              ({ [id]: value }) =>
                value !== null &&
                `${formatNumber(value, i18n.language)}${id === 'sharePct' ? '%' : ''}`,
            ),
          ),
        ]}
      />
    </DomainCard>
  );
}

function NutritionVisual({
  nutrition,
  adherence,
  data,
}: NutritionComparison & { data: DomainNutritionData }) {
  const { t, i18n } = useTranslation();
  const { compared, targets, windowDays } = data;
  // Without a nutrition card both counts become 0. The note below prefers `basisDays`: 3 of them
  // beside 4 logged days give 3, while 0 beside 4 give 4.
  const { basisDays = 0, loggedDays = 0 } = nutrition?.current ?? {};
  const format = (value: number) => formatNumber(value, i18n.language);
  const logged = adherence?.current;
  // A missing average or target goes to the gauge as `null`, not as 0, which would read as a
  // measured value. The second gauge tells two gaps apart: an adherence card without a rate gets
  // the text that explains it, and no card at all gets the plain placeholder.
  return (
    <div>
      <div className="mb-3 flex items-center justify-around gap-6">
        <DayGauge
          value={nutrition?.current.avgCompared ?? null}
          target={nutrition?.current.avgTarget ?? null}
          unit="kcal"
          caption={t('clients.domains.nutrition.perLoggedDay')}
          remainingLabel={t('clients.domains.nutrition.remaining')}
          overLabel={t('clients.domains.nutrition.over')}
          noTargetLabel="kcal"
          format={format}
        />
        <PercentGauge
          pct={logged?.pct ?? null}
          size={52}
          label={t('clients.domains.nutrition.daysLogged')}
          detail={t('clients.cockpit.daysOf', {
            done: logged?.numerator,
            count: logged?.denominator ?? 0,
          })}
          emptyDetail={adherence ? t(noRateText(adherence)) : NO_VALUE}
        />
      </div>
      <Note>
        {t('clients.domains.nutrition.observed', {
          // The days of which the figures are the means: with a target, if any has one.
          done: basisDays || loggedDays,
          total: windowDays,
        })}
      </Note>
      {MACROS.map((macro) => {
        // With an average, the target that comes with it is used, so that both belong together.
        // Without one, the bar falls back to the plan's own target, or to none if the plan has no
        // such entry.
        const { avgCompared, avgTarget } = compared[macro];
        return (
          <BandBar
            key={macro}
            label={t(`dayTemplates.${macro}`)}
            value={avgCompared}
            target={avgCompared === null ? (targets?.[`${macro}_g`] ?? null) : avgTarget}
            unit=" g"
            format={format}
            bandLabel={t('clients.domains.nutrition.band')}
          />
        );
      })}
    </div>
  );
}
