import { z } from 'zod';
import { AI_CHAT_VIEW_KINDS } from './chat-vocabulary';

/** Strict: a tab's title, its other parameters and its content must never reach the model. */
export const aiChatViewSchema = z.strictObject({
  tabId: z.string(),
  kind: z.enum(AI_CHAT_VIEW_KINDS),
  entityId: z.string().optional(),
  clientId: z.string().optional(),
  contractId: z.string().optional(),
  workoutId: z.string().optional(),
  date: z.string().optional(),
  section: z.string().optional(),
  /** The tab or one of its editors has unsaved changes. */
  dirty: z.boolean(),
});

/** All that the chat knows about what the trainer is looking at. */
export type AiChatView = Readonly<z.output<typeof aiChatViewSchema>>;

/** What an editor can add to the view of its tab. */
export type AiChatViewDetails = Partial<Omit<AiChatView, 'tabId' | 'kind' | 'entityId'>>;
