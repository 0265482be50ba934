/*
 * Validates both directions of a model call: the messages shown to it, told apart by `role`, and
 * the completion it gives back. A `tool` message answers an earlier call through `toolCallId`, but
 * that the ids match isn't checked here.
 */
import { z } from 'zod';
import { aiChatUsageSchema } from './chat';

const toolCallSchema = z.object({
  id: z.string(),
  name: z.string(),
  arguments: z.record(z.string(), z.unknown()),
});
export type AiToolCall = z.output<typeof toolCallSchema>;

/** What the server's model is shown. A tool's `text` is its result as JSON. */
export const completionMessageSchema = z.discriminatedUnion('role', [
  z.object({ role: z.enum(['system', 'user']), text: z.string() }),
  z.object({
    role: z.literal('assistant'),
    text: z.string(),
    toolCalls: z.array(toolCallSchema).optional(),
  }),
  z.object({ role: z.literal('tool'), toolCallId: z.string(), name: z.string(), text: z.string() }),
]);
export type AiCompletionMessage = z.output<typeof completionMessageSchema>;

/**
 * A missing key and null both pass, so an answer made only of tool calls needs no text.
 */
export const completionSchema = z.object({
  text: z.string().nullish(),
  toolCalls: z.array(toolCallSchema).nullish(),
  usage: aiChatUsageSchema.nullish(),
});
export type AiCompletion = z.output<typeof completionSchema>;
