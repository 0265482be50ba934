import { request } from '../member';

/** Agreements and their acceptance. */
export const legalMembers = {
  legalStatus: request<[query: unknown, actorId: string], unknown>('legal:status'),
  legalHistory: request<[query: unknown, actorId: string], unknown>('legal:history'),
  legalAccept: request<[acceptance: unknown, actorId: string], unknown>('legal:accept'),
  legalWithdraw: request<[acceptanceId: string, requestId: string, actorId: string], unknown>(
    'legal:withdraw',
  ),
  legalDownload: request<[acceptanceId: string, actorId: string], unknown>('legal:download'),
};
