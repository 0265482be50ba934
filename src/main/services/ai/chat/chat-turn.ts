import { AiError } from '@shared/ai/ai-error';
import type { AiChatContext, AiChatReply, AiChatTurn, AiChatUsage } from '@shared/ai/chat';
import {
  type AiCompletionMessage,
  type AiToolCall,
  completionSchema,
} from '@shared/ai/chat-completion';
import { AI_WORKING_INSTRUCTIONS } from '@shared/ai/working-instructions';
import { isText } from '@shared/core/guards';
import { languageOf } from '@shared/text/language';
import { type AiChatGateway, parseResponse } from './chat-gateway';
import type { AiChatToolAccess } from './chat-tools';

/** Models look exercises up one by one, and a plan has a dozen. */
const MAX_ROUNDS = 60;

const UNFINISHED = {
  en: 'I could not finish this. What I have prepared so far waits for your approval.',
  de: 'Ich konnte das nicht zu Ende bringen. Was ich schon vorbereitet habe, wartet auf deine Freigabe.',
};

export interface AiChatBinding {
  readonly context: AiChatContext;
  readonly tools: AiChatToolAccess;
}

export type AiChatProvider = Pick<AiChatGateway, 'complete'>;

const sum = (total: AiChatUsage | null, round: AiChatUsage): AiChatUsage => ({
  inputTokens: round.inputTokens + (total?.inputTokens ?? 0),
  outputTokens: round.outputTokens + (total?.outputTokens ?? 0),
  costMicroEur: round.costMicroEur + (total?.costMicroEur ?? 0),
});

/** A refused call goes back to the model, which can correct it or tell the trainer. */
const runTool = (tools: AiChatToolAccess, call: AiToolCall) =>
  tools.call(call.name, call.arguments).catch((error: unknown) => {
    if (!(error instanceof AiError)) throw error;
    return { status: 'error', error: { code: error.code, message: error.message } } as const;
  });

/** Lets the model call tools until it has an answer for the trainer. What it has prepared waits for approval then. */
export async function runChatTurn(
  provider: AiChatProvider,
  { context, tools }: AiChatBinding,
  { text, history, language }: AiChatTurn,
  signal: AbortSignal,
): Promise<AiChatReply> {
  // Or the model guesses which Monday is the next one.
  const today = new Date().toLocaleDateString('de', { dateStyle: 'full' });
  const messages: AiCompletionMessage[] = [
    { role: 'system', text: `${AI_WORKING_INSTRUCTIONS}\nHeute ist ${today}.` },
    ...history,
    { role: 'user', text },
  ];
  const permissionRevision = await tools.authorize(context);
  // One object for all rounds: that is what makes them one turn for the server.
  const request = { context, language, messages, tools: tools.definitions, permissionRevision };
  /** The last revision of each: a corrected proposal keeps its id. */
  const prepared = new Map<string, unknown>();
  let usage: AiChatUsage | null = null;

  async function answer(): Promise<string> {
    for (let round = 0; round < MAX_ROUNDS; round += 1) {
      signal.throwIfAborted();
      const reply = parseResponse(completionSchema, await provider.complete(request, signal));
      if (reply.usage) usage = sum(usage, reply.usage);
      if (!reply.toolCalls?.length) return reply.text ?? '';

      messages.push({ role: 'assistant', text: reply.text ?? '', toolCalls: reply.toolCalls });
      for (const call of reply.toolCalls) {
        signal.throwIfAborted();
        const result = await runTool(tools, call);
        const { proposal_id: id, revision } = result.status === 'ok' ? result.data : {};
        if (call.name.startsWith('qv_prepare_') && isText(id)) prepared.set(id, revision);
        const { id: toolCallId, name } = call;
        messages.push({ role: 'tool', toolCallId, name, text: JSON.stringify(result) });
      }
    }
    throw new AiError('context_too_large', 'Die KI-Anfrage konnte nicht abgeschlossen werden.');
  }

  const [said] = await Promise.allSettled([answer()]);
  const proposalIds: string[] = [];
  for (const [proposal_id, revision] of prepared) {
    signal.throwIfAborted();
    const call = { id: '', name: 'qv_request_apply', arguments: { proposal_id, revision } };
    if ((await runTool(tools, call)).status === 'ok') proposalIds.push(proposal_id);
  }
  if (said.status === 'rejected' && proposalIds.length === 0) throw said.reason;
  const reply = said.status === 'fulfilled' ? said.value : UNFINISHED[languageOf(language)];
  return { text: reply, usage, proposalIds };
}
