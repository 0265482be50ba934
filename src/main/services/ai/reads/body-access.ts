import type { AiClientContext } from '@shared/ai/records';
import { activeContracts } from '@shared/contracts/contract-life';
import { isLiveConsent } from '@shared/sdk/health-consent';
import { clientFrame } from '../../activity/client-frame';
import { healthConsentRows } from '../../activity/consent-rows';
import { mirrorReader } from '../../persistence/reader/mirror-reader';

/** As on the screens, height and weight need the client's consent and an active contract. */
export function sharesBody({ clientId, identity }: AiClientContext): boolean {
  const client = clientFrame(mirrorReader, clientId);
  return (
    healthConsentRows(client, identity.companyId, 'body').some(isLiveConsent) &&
    activeContracts(client.contracts, client.today).length > 0
  );
}
