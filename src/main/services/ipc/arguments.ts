import { sanitizeCards } from '@shared/clients/dashboard-cards';
import { isRecord } from '@shared/core/guards';
import { z } from 'zod';

/** A value in a server path that need not be a UUID. */
export const pathId = z.string().min(1);

/** An id argument whose absence is reported by name: "jobId is required". */
export const requiredId = (name: string) =>
  z.string(`${name} is required`).min(1, `${name} is required`);

/** A record that is sent to the server as it is. The server checks its fields. */
export const relayed = <T extends object>() => z.custom<T>(isRecord);

/** The account that a page claims to act for. Not every user has a company. */
export const expectedIdentity = z.object({
  userId: z.string().nullable(),
  companyId: z.string().nullable(),
});

export const dashboardCards = z.unknown().transform((cards, context) => {
  const slots = sanitizeCards(cards);
  if (!slots) context.issues.push({ code: 'custom', input: cards });
  return slots ?? z.NEVER;
});
