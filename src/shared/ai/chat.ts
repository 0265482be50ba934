/*
 * Defines what a chat window and the side that answers it exchange: account, settings, one turn
 * and its reply. The schemas for settings and turns refuse unknown keys, while those for account
 * and usage drop them, so a field added there doesn't break the parse. Budgets are whole
 * micro-euros.
 */
import { z } from 'zod';
import type { IpcFailure, IpcSuccess } from '../core/ipc-response';
import type { AiChatView } from './chat-view';
import {
  MAX_BUDGET_EUR,
  MAX_DRAFT_LENGTH,
  MAX_THREAD_MESSAGES,
  MICRO_EUR_PER_EUR,
} from './chat-vocabulary';

export type AiChatResult<Data> = IpcSuccess<Data> | (IpcFailure & { readonly error_code?: string });

export interface AiChatStatus {
  readonly enabled: boolean;
  readonly status: 'ready' | 'not_configured';
  readonly reason?: string;
}

export const aiChatAccountSchema = z.object({
  /** The company's own switch. */
  accountEnabled: z.boolean(),
  configured: z.boolean(),
  /** `ready`, or why the chat can't be used. */
  reason: z.string(),
  canManage: z.boolean(),
  budgetMicroEur: z.int().nonnegative(),
});
export type AiChatAccount = z.output<typeof aiChatAccountSchema>;

/**
 * 25 euros arrive as 25,000,000. Zero passes; a negative amount, a fraction or anything above the
 * cap fails.
 */
export const aiChatSettingsSchema = z.strictObject({
  enabled: z.boolean(),
  budgetMicroEur: z
    .int()
    .nonnegative()
    .max(MAX_BUDGET_EUR * MICRO_EUR_PER_EUR),
});
export type AiChatSettings = z.output<typeof aiChatSettingsSchema>;

/** The view that a window's chat is bound to. */
export interface AiChatContext extends Omit<AiChatView, 'tabId'> {
  readonly id: string;
}

const threadMessageSchema = z.strictObject({
  role: z.enum(['user', 'assistant']),
  text: z.string(),
});
export type AiThreadMessage = Readonly<z.output<typeof threadMessageSchema>>;

/**
 * The text is trimmed before it is measured: spaces alone fail, and padding doesn't count toward
 * the limit. The history is limited by its number of messages, not by their length.
 */
export const aiChatTurnSchema = z.strictObject({
  contextId: z.guid(),
  text: z.string().trim().min(1).max(MAX_DRAFT_LENGTH),
  /** The conversation lives in the window, so it comes along with every message. */
  history: z.array(threadMessageSchema).max(MAX_THREAD_MESSAGES).readonly(),
  language: z.string().max(10),
});
export type AiChatTurn = z.output<typeof aiChatTurnSchema>;

export const aiChatUsageSchema = z.object({
  inputTokens: z.number(),
  outputTokens: z.number(),
  costMicroEur: z.number(),
});
export type AiChatUsage = z.output<typeof aiChatUsageSchema>;

export interface AiChatReply {
  /** Markdown. */
  readonly text: string;
  readonly usage: AiChatUsage | null;
  readonly proposalIds: readonly string[];
}
