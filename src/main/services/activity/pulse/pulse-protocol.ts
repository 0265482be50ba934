/** The responses of the server's training pulse routes. */
import { z } from 'zod';

/**
 * Sent along with a query for a point, and applied again to the reading that comes back.
 */
export const POINT_TOLERANCE_SECONDS = 30;
const MAX_POINTS = 5000;

const protocol = z.literal('training-pulse-v1');
/**
 * A rate of 0 or above 300 fails the parse of the whole curve or point, whereas an unusable
 * `figure` merely becomes null.
 */
const bpm = z.number().positive().max(300);
const instant = z.string().refine((text) => !Number.isNaN(Date.parse(text)));
const figure = z.number().nullable().catch(null);

/**
 * `valid_until` is compared with the clock at the moment of parsing, so expired settings throw
 * instead of reading as a refusal.
 */
export const pulseSettings = z.object({
  protocol,
  automatic_prefetch: z.literal(false),
  valid_until: z.string().refine((text) => Date.parse(text) > Date.now()),
  detail_read_allowed: z.boolean(),
});

/** What every series has, also one without a curve. */
export const pulseSeries = z.looseObject({
  protocol,
  session_id: z.string(),
  points: z.array(z.unknown()).max(MAX_POINTS),
  withheld: z.boolean(),
  truncated: z.boolean(),
});

/**
 * Times may repeat but not go back: 0, 60, 60 passes and 60, 0 fails. An unusable summary becomes
 * three nulls without costing the curve.
 */
export const pulseCurve = z.object({
  detail_state: z.literal('available'),
  started_at: instant,
  /** `t` is in seconds since the start. */
  points: z
    .array(z.object({ t: z.number().nonnegative(), bpm }))
    .refine((points) => points.every(({ t }, index) => t >= (points[index - 1]?.t ?? 0))),
  summary: z
    .object({ avg_hr: figure, min_hr: figure, max_hr: figure })
    .catch({ avg_hr: null, min_hr: null, max_hr: null }),
});

export const pulsePoint = z.object({
  protocol,
  session_id: z.string(),
  detail_state: z.literal('available'),
  point: z.object({ measured_at: instant, bpm }),
});
