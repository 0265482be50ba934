/** The server's estimate of who may leave. Its recommended actions are dropped when parsing. */
import { z } from 'zod';
import { isFiniteNumber } from '../core/guards';
import { serverList } from '../core/lenient';
import { CHURN_LEVEL_INSUFFICIENT_DATA } from '../sdk/schema/churn';

/**
 * Only `threshold` may be null or missing, so a reader has to handle a factor that has nothing to
 * compare its `value` with.
 */
const factorCode = z.object({
  code: z.string(),
  unit: z.string(),
  value: z.number(),
  threshold: z.number().nullish(),
  points: z.number(),
});
export type ChurnFactorCode = z.infer<typeof factorCode>;

const factor = z.object({
  type: z.string().nullish(),
  description: z.string(),
  value: z.string().nullish(),
});
export type ChurnFactor = z.infer<typeof factor>;

/**
 * Null and missing pass here, so that the transform below can judge the three figures together
 * instead of the row failing to parse.
 */
const figure = z.number().nullish();

const prediction = z
  .object({
    clientId: z.string(),
    clientName: z.string().nullish(),
    riskLevel: z.string(),
    /** Percentages. */
    probability: figure,
    confidence: figure,
    engagementScore: figure,
    /** Older servers send only the free texts. */
    riskFactorCodes: serverList(factorCode).default([]),
    riskFactors: serverList(factor).default([]),
    protectiveFactors: serverList(factor).default([]),
  })
  .transform((row) => {
    // Pulled out of `row` so that the checks narrow them to numbers; `...row` alone would keep the
    // nullish types.
    const { probability, confidence, engagementScore } = row;
    // All three or none: a row with probability 80, confidence 60 and no engagement score loses
    // the 80 and the 60 too.
    if (
      isFiniteNumber(probability) &&
      isFiniteNumber(confidence) &&
      isFiniteNumber(engagementScore)
    )
      return { ...row, probability, confidence, engagementScore };
    // Shown without figures, never with a reassuring zero.
    const none = { probability: 0, confidence: 0, engagementScore: 0 };
    // Spread after `row`, so the zeros and the level replace what the server sent. `hasScore` goes
    // by that level, which keeps these zeros out of the report's mean and points.
    return { ...row, ...none, riskLevel: CHURN_LEVEL_INSUFFICIENT_DATA };
  });
export type ChurnPrediction = z.infer<typeof prediction>;

export const churnResponseSchema = z.object({ predictions: serverList(prediction) });
export type CompanyChurnPredictionsResponse = z.infer<typeof churnResponseSchema>;
