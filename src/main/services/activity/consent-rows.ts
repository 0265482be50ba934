import type { SharingCategory } from '@shared/sdk/health-consent';
import type { ClientFrame } from './client-frame';

/**
 * Of one company only: the mirror may hold grants to others, which must never apply to this one.
 */
export const healthConsentRows = (
  { reader, userId }: ClientFrame,
  companyId: string,
  category: SharingCategory,
) =>
  reader
    .rows('health_data_consent', { where: { user_id: userId, company_id: companyId, category } })
    .map(({ granted_at, revoked_at }) => ({ category, granted_at, revoked_at }));
