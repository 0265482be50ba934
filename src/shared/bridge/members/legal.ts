/*
 * Reads a user's legal status and history and records acceptances and withdrawals, with the acting
 * user's id as the last argument of each call. Accepting, withdrawing and downloading share one
 * receipt type.
 */
import type {
  LegalAcceptanceRequest,
  LegalHistoryPage,
  LegalHistoryQuery,
  LegalReceipt,
  LegalStatus,
  LegalStatusQuery,
} from '../../legal/legal';
import { request } from '../member';

/**
 * `legalWithdraw` takes three strings in a row, so only their order tells acceptance, request and
 * actor apart.
 */
export const legalMembers = {
  legalStatus: request<[query: LegalStatusQuery, actorId: string], LegalStatus>('legal:status'),
  legalHistory: request<[query: LegalHistoryQuery, actorId: string], LegalHistoryPage>(
    'legal:history',
  ),
  legalAccept: request<[acceptance: LegalAcceptanceRequest, actorId: string], LegalReceipt>(
    'legal:accept',
  ),
  legalWithdraw: request<[acceptanceId: string, requestId: string, actorId: string], LegalReceipt>(
    'legal:withdraw',
  ),
  legalDownload: request<[acceptanceId: string, actorId: string], LegalReceipt>('legal:download'),
};
