/*
 * Serves the chat account of a company and answers completions from a script, charging each to a
 * stored budget. Account state, settings and spending live in one document per company, so each
 * route goes through the same staff check when it reads the account. A completion passes three
 * gates in order: the account must be ready, the body must parse, and the privacy revision that it
 * carries must equal one computed afresh. Only then is the reply made and its cost added to what
 * was spent.
 */
import { createHash } from 'node:crypto';
import { type AiChatAccount, aiChatSettingsSchema } from '@shared/ai/chat';
import { completionMessageSchema } from '@shared/ai/chat-completion';
import { MICRO_EUR_PER_EUR } from '@shared/ai/chat-vocabulary';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { forbidden, notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import { type Caller, holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { scriptedReply } from './scripted-model';

const CHARACTERS_PER_TOKEN = 4;
const MICRO_EUR_PER_INPUT_TOKEN = 1;
const MICRO_EUR_PER_OUTPUT_TOKEN = 5;

/**
 * The defaults fill in what a company's document lacks: chat enabled, a budget of 25 euros and
 * nothing spent.
 */
const storedSchema = z.object({
  enabled: z.boolean().default(true),
  budgetMicroEur: z.number().default(25 * MICRO_EUR_PER_EUR),
  spentMicroEur: z.number().default(0),
});

const contextSchema = z.object({
  clientId: z.string().optional(),
  contractId: z.string().optional(),
});

const completionRequestSchema = z.object({
  context: contextSchema,
  language: z.string(),
  messages: z.array(completionMessageSchema),
  tools: z.array(z.looseObject({ name: z.string() })),
  privacyRevision: z.string(),
  requestId: z.guid(),
  turnId: z.guid(),
});

/**
 * Estimates from the length of the JSON, quotes and brackets included, and rounds up: 10
 * characters count as 3 tokens.
 */
const tokensOf = (value: unknown) => Math.ceil(JSON.stringify(value).length / CHARACTERS_PER_TOKEN);

/** The company's chat account, and completions that are paid for from its budget. */
export const routes: RouteFamily = ({ database, documents, reach, epochs }) => {
  // The role is checked before the document is read, which covers every caller of accountOf too.
  function stored(caller: Caller) {
    if (!hasStaffRole(caller.roles)) throw forbidden('The AI chat is for staff');
    return storedSchema.parse(documents.read('ai-chat', reach.company(caller)));
  }

  function accountOf(caller: Caller): AiChatAccount {
    const { enabled, budgetMicroEur, spentMicroEur } = stored(caller);
    // Spending exactly the budget already counts as reaching the limit. A disabled account reports
    // that reason first, whatever was spent.
    const whenEnabled = spentMicroEur < budgetMicroEur ? 'ready' : 'budget_limit';
    return {
      accountEnabled: enabled,
      configured: true,
      reason: enabled ? whenEnabled : 'account_disabled',
      canManage: holdsOne(caller.roles, ['owner', 'admin']),
      budgetMicroEur,
    };
  }

  /** Changes with the client's consent, which ends a turn that began under the old one. */
  function privacyRevision(caller: Caller, context: z.output<typeof contextSchema>): string {
    const { clientId, contractId } = context;
    // Called for its check alone; the row is not needed.
    if (clientId) reach.row(caller, 'profiles', clientId);
    // A contract has to belong to the client named beside it, so a contract sent without its
    // client is refused too.
    if (contractId && reach.row(caller, 'client_contracts', contractId).client_id !== clientId) {
      throw notFound('Contract');
    }
    // The whole consent rows go into the hash, so changing any field of one gives a new revision,
    // as does adding a row.
    const sharing = database.find('health_data_consent', (row) => row.user_id === clientId);
    const basis = [caller.userId, clientId, contractId, clientId && epochs.of(clientId), sharing];
    return createHash('sha256').update(JSON.stringify(basis)).digest('hex');
  }

  const refusal = (status: number, reason: string) =>
    new Refusal(status, 'AI_CHAT_REFUSED', `No completion: ${reason}`, { reason });

  return [
    route('GET /api/v2/ai-chat/account', ({ caller }) => json(accountOf(caller))),

    route('PUT /api/v2/ai-chat/account', ({ request, caller }) => {
      // Reading the account first turns away callers who are not staff; canManage then narrows
      // staff to owners and admins.
      if (!accountOf(caller).canManage) throw forbidden('Only owners manage the AI chat');
      documents.merge('ai-chat', reach.company(caller), parsedBody(request, aiChatSettingsSchema));
      return json(accountOf(caller));
    }),

    route('POST /api/v2/ai-chat/context', ({ request, caller }) =>
      json({ revision: privacyRevision(caller, parsedBody(request, contextSchema)) }),
    ),

    route('POST /api/v2/ai-chat/completions', ({ request, caller }) => {
      const { reason } = accountOf(caller);
      if (reason !== 'ready') throw refusal(402, reason);
      const body = parsedBody(request, completionRequestSchema);
      // The client got its revision from the context route. A mismatch answers 409, so that a turn
      // does not go on under a changed consent.
      if (body.privacyRevision !== privacyRevision(caller, body.context)) {
        throw refusal(409, 'context_changed');
      }
      const reply = scriptedReply(body.messages, body.tools.length > 0, body.language);
      const [inputTokens, outputTokens] = [tokensOf([body.messages, body.tools]), tokensOf(reply)];
      // 1,000 tokens in and 200 out cost 1,000 + 200 × 5 = 2,000 micro-euros.
      const costMicroEur =
        inputTokens * MICRO_EUR_PER_INPUT_TOKEN + outputTokens * MICRO_EUR_PER_OUTPUT_TOKEN;
      // The cost is known only after the reply, so the last completion may go past the budget; the
      // next one then gets 402. Nothing is awaited between reading the sum and storing it.
      const spentMicroEur = stored(caller).spentMicroEur + costMicroEur;
      documents.merge('ai-chat', reach.company(caller), { spentMicroEur });
      return json({ ...reply, usage: { inputTokens, outputTokens, costMicroEur } });
    }),
  ];
};
