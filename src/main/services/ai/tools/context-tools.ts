/*
 * Lets a connection find the clients granted to it, open one contract as a context, look at that
 * context and close it again. Listing hands out references, which live in the service's clientRefs
 * map; opening accepts only references from that map and checks the grant anew. The resulting
 * context is kept in the service's contexts map, and its id is what the later tools ask for.
 */
import { randomUUID } from 'node:crypto';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import { AI_DOMAINS } from '@shared/ai/domain-sources';
import { reference } from '@shared/ai/payloads/fields';
import { type AiClientContext, uid } from '@shared/ai/records';
import { z } from 'zod';
import { type AiAccess, type ClientReference, isSameScope } from '../ai-access';
import { hash } from '../digests';
import { contractLife } from '../reads/contract-life';
import { requireDomain } from '../require-domain';
import { connectionTool, contextTool } from './tool';

/**
 * Gives a scope its reference. A scope that is already known keeps its id, so listing the clients
 * twice doesn't change the references handed out the first time; a new random id is made only when
 * no entry matches.
 */
export function clientRef({ clientRefs }: AiAccess, wanted: ClientReference): string {
  const [id = randomUUID()] = [...clientRefs].find(([, each]) => isSameScope(each, wanted)) ?? [];
  clientRefs.set(id, wanted);
  return id;
}

const statusOf = (ctx: AiClientContext) => ({
  context_id: ctx.id,
  client_id: ctx.clientId,
  contract_id: ctx.contractId,
  scope_revision: ctx.scopeRevision,
  domains: ctx.domains,
  purpose: ctx.purpose,
});

export const CONTEXT_TOOLS = {
  qv_list_clients: connectionTool(
    {
      title: 'Freigegebene Klienten',
      description:
        'Nennt die Klienten, Verträge und Datenbereiche, die der Trainer in Quorvandel für diese Verbindung freigegeben hat. Beginne hier.',
      readOnly: true,
    },
    {},
    async (_, service, connectionId) => {
      const clients = await service.deps.clients();
      // Read after the wait for the clients, so a grant changed meanwhile counts, and passed on,
      // so that all contracts are judged by one and the same state.
      const state = service.state();
      service.connection(connectionId, state);
      const items = clients.flatMap(({ id: clientId, name, contractIds }) => {
        const contracts = contractIds.flatMap((contractId) => {
          const scope = { connectionId, clientId, contractId };
          const { domains = [] } = service.grantOf(scope, state) ?? {};
          // The id is that of the prompts that the AI page copies.
          const contract = { contract_ref: clientRef(service, scope), contract_id: contractId };
          // A contract without granted domains is left out, and below a client without contracts
          // is, too. With two contracts of which one is granted, the client appears with that one;
          // with none granted, not even the name is given.
          return domains.length > 0 ? { ...contract, ...contractLife(scope), domains } : [];
        });
        if (contracts.length === 0) return [];
        return { client_ref: clientRef(service, { connectionId, clientId }), name, contracts };
      });
      return { items };
    },
  ),

  qv_open_client: connectionTool(
    {
      title: 'Klienten öffnen',
      description:
        'Öffnet einen freigegebenen Klientenvertrag. Alle weiteren Werkzeuge brauchen die context_id aus der Antwort.',
      readOnly: true,
    },
    {
      client_ref: reference,
      contract_ref: reference,
      access_profile: z
        .enum(['granted', 'selected'])
        .default('granted')
        .describe('granted: alle freigegebenen Bereiche. selected: nur die in domains.'),
      domains: z.array(z.enum(AI_DOMAINS)).min(1).optional(),
      purpose: z.string().trim().min(1).max(500),
    },
    async (args, service, connectionId) => {
      const client = service.clientRefs.get(args.client_ref);
      const contract = service.clientRefs.get(args.contract_ref);
      // An unknown reference gives undefined and fails the first comparisons. The last operand
      // matters as well: client references lie in the same map but have no contractId, so passing
      // a client_ref as contract_ref is refused.
      requireAi(
        client?.connectionId === connectionId &&
          contract?.connectionId === connectionId &&
          contract.clientId === client.clientId &&
          contract.contractId,
        'scope_denied',
        'Kunde oder Vertrag nicht verfügbar.',
      );
      const grant = service.grantOf({ ...contract, contractId: contract.contractId });
      requireAi(grant?.domains.length, 'scope_denied', 'Gib die Kundendaten zuerst frei.');
      // A list in domains wins over access_profile: granted together with only metrics opens just
      // metrics. Without a list, granted takes the whole grant, while selected yields null and is
      // turned away as incomplete input.
      const domains = args.domains ?? (args.access_profile === 'granted' ? grant.domains : null);
      requireInput(domains, 'Nenne die gewünschten Datenbereiche.');
      for (const domain of domains) requireDomain(grant, domain);

      // The hash is taken of the whole grant, not of the narrowed domains, so opening fewer
      // domains under the same grant gives the same hash.
      const ctx = service.newContext({ ...grant, domains }, args.purpose, hash(grant));
      // Must be stored before service.context is called, which is given only the id. If that call
      // fails, the entry is closed again, so a failed opening leaves no context behind.
      service.contexts.set(ctx.id, ctx);
      try {
        return statusOf(await service.context(connectionId, ctx.id));
      } catch (error) {
        service.closeInternalContext(ctx.id);
        throw error;
      }
    },
  ),

  qv_close_client: connectionTool(
    {
      title: 'Klienten schließen',
      description: 'Schließt einen Klientenkontext. Seine Referenzen werden ungültig.',
      readOnly: true,
    },
    { context_id: uid },
    // Without asking the server: letting go must work offline, too.
    ({ context_id }, service, connectionId) => {
      // An id that doesn't exist and one of another connection get the same answer, so the caller
      // learns nothing about other connections.
      requireAi(
        service.contexts.get(context_id)?.connectionId === connectionId,
        'context_expired',
        'Öffne den Kundenkontext erneut.',
      );
      service.closeInternalContext(context_id);
      return { closed: true };
    },
  ),

  qv_get_context_status: contextTool(
    {
      title: 'Status des Klientenkontexts',
      description: 'Nennt Klient, Vertrag und die geöffneten Datenbereiche.',
      readOnly: true,
    },
    {},
    (_, { ctx }) => statusOf(ctx),
  ),
};
