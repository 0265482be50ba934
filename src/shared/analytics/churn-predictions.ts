/** The server's estimate of who may leave. Its recommended actions are dropped when parsing. */
import { z } from 'zod';
import { serverList } from './staff-reports';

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

const prediction = z.object({
  clientId: z.string(),
  clientName: z.string().nullish(),
  riskLevel: z.string(),
  /** Percentages. */
  probability: z.number(),
  confidence: z.number(),
  engagementScore: z.number(),
  /** Older servers send only the free texts. */
  riskFactorCodes: serverList(factorCode).default([]),
  riskFactors: serverList(factor).default([]),
  protectiveFactors: serverList(factor).default([]),
});
export type ChurnPrediction = z.infer<typeof prediction>;

export const churnResponseSchema = z.object({ predictions: serverList(prediction) });
export type CompanyChurnPredictionsResponse = z.infer<typeof churnResponseSchema>;
