/*
 * Stops with `scope_denied` unless the context's domains include the one asked for, which the
 * message names.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/domain-sources';
import type { AiClientContext } from '@shared/ai/records';

export function requireDomain({ domains }: Pick<AiClientContext, 'domains'>, domain: AiDomain) {
  requireAi(
    domains.includes(domain),
    'scope_denied',
    `Der Datenbereich ${domain} ist nicht freigegeben.`,
  );
}
