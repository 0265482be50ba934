/** What the churn page shows of all clients, so that it can open without every client's factors. */
import { countEach } from '../core/count-each';
import { mean } from '../core/numbers';
import { CHURN_LEVEL_INSUFFICIENT_DATA } from '../sdk/schema/churn';
import type { ChurnPrediction, CompanyChurnPredictionsResponse } from './churn-predictions';

const TOP_FACTORS = 10;

/** A tuple, since there are thousands. The id is used only for a missing name. */
export type ChurnPoint = readonly [
  engagement: number,
  probability: number,
  name: string,
  clientId?: string,
];

export interface ChurnReport {
  /** The highest risk first, clients without a score last. Fewer than `total` when it was cut. */
  readonly predictions: readonly ChurnPrediction[];
  readonly total: number;
  readonly countsByLevel: Readonly<Record<string, number>>;
  /** This and what follows leave out the clients without a score. */
  readonly meanProbability: number | null;
  readonly points: readonly ChurnPoint[];
  /** The commonest first. An identity is `code:` and a code, or `text:` and a free text's type. */
  readonly factors: readonly (readonly [identity: string, clients: number])[];
}

export const isChurnInsufficientData = (level: string): boolean =>
  level === CHURN_LEVEL_INSUFFICIENT_DATA;

export const hasScore = ({ riskLevel }: ChurnPrediction): boolean =>
  !isChurnInsufficientData(riskLevel);

/** Not the sentences, which differ by the numbers in them. */
const factorIdentities = ({ riskFactorCodes, riskFactors }: ChurnPrediction): string[] =>
  riskFactorCodes.length > 0
    ? riskFactorCodes.map(({ code }) => `code:${code}`)
    : riskFactors.map(({ type, description }) => `text:${type || description}`);

function pointOf({
  engagementScore,
  probability,
  clientName,
  clientId,
}: ChurnPrediction): ChurnPoint {
  const name = clientName?.trim();
  return name ? [engagementScore, probability, name] : [engagementScore, probability, '', clientId];
}

export function churnReport(
  { predictions }: CompanyChurnPredictionsResponse,
  limit?: number,
): ChurnReport {
  const scored = predictions.filter(hasScore).sort((a, b) => b.probability - a.probability);
  return {
    predictions: [...scored, ...predictions.filter((row) => !hasScore(row))].slice(0, limit),
    total: predictions.length,
    countsByLevel: Object.fromEntries(countEach(predictions.map(({ riskLevel }) => riskLevel))),
    meanProbability: mean(scored.map(({ probability }) => probability)),
    points: scored.map(pointOf),
    factors: [...countEach(scored.flatMap(factorIdentities))]
      .sort(([a, countOfA], [b, countOfB]) => countOfB - countOfA || (a < b ? -1 : 1))
      .slice(0, TOP_FACTORS),
  };
}
