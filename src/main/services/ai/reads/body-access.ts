/*
 * Decides whether a client's body data is shown, by combining the live 'body' health consents for
 * the identity's company with the client's contracts and current day, all taken from one frame
 * over the mirror.
 */
import type { AiClientContext } from '@shared/ai/records';
import { showsBody } from '@shared/metrics/consent';
import { isLiveConsent } from '@shared/sdk/health-consent';
import { clientFrame } from '../../activity/client-frame';
import { healthConsentRows } from '../../activity/consent-rows';
import { mirrorReader } from '../../persistence/reader/mirror-reader';

/** As on the screens. */
export function sharesBody({ clientId, identity }: AiClientContext): boolean {
  const client = clientFrame(mirrorReader, clientId);
  const isGranted = healthConsentRows(client, identity.companyId, 'body').some(isLiveConsent);
  return showsBody(isGranted, client.contracts, client.today);
}
