/*
 * Narrows chat outcomes and draft actions to values that the usage catalogue lists, so that an
 * unlisted string turns into a fallback value.
 */
import type { AiChatViewKind } from '@shared/ai/chat-vocabulary';
import { isOneOf } from '@shared/core/guards';
import { PRODUCT_USAGE_EVENTS } from '@shared/usage/catalogue';

const RESULTS = PRODUCT_USAGE_EVENTS.ai_chat_message.props.result;
const DRAFT_KINDS = PRODUCT_USAGE_EVENTS.ai_draft_applied.props.kind;

export const aiChatContextUsage = (kind: AiChatViewKind): AiChatViewKind => kind;

export function aiChatResultUsage(code?: string | null): (typeof RESULTS)[number] {
  // Null, undefined and an empty code all count as success; this has to come before the list
  // check.
  if (!code) return 'ok';
  return isOneOf(RESULTS, code) ? code : 'error';
}

export const aiDraftKindUsage = (action: string): (typeof DRAFT_KINDS)[number] =>
  isOneOf(DRAFT_KINDS, action) ? action : 'other';
