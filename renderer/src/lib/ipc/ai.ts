import type { AiChatResult } from '@shared/ai/chat';
import type { DesktopApi } from '@shared/bridge/bridge-members';
import type { IpcResponse } from '@shared/core/ipc-response';
import type { Release } from '@shared/core/release';
import { IpcError } from './ipc-error';

type AiApi = DesktopApi['ai'];

const bridge = (): AiApi | undefined => window.desktopApi?.ai;

/** Unlike other failures, the message of this one is written for the user. */
export async function callAi<Data>(call: (ai: AiApi) => Promise<IpcResponse<Data>>): Promise<Data> {
  const ai = bridge();
  const response = ai && (await call(ai).catch(() => undefined));
  // A response without data comes from an operation that has none: its type says so.
  if (response?.success) return response.data as Data;
  throw new IpcError(response?.error || 'KI-Verbindung nicht verfügbar.');
}

/** Fails with the chat's own error code. */
export async function callAiChat<Data>(
  call: (chat: AiApi['chat']) => Promise<AiChatResult<Data>>,
): Promise<Data> {
  const chat = bridge()?.chat;
  const response = chat && (await call(chat));
  if (response?.success && response.data !== undefined) return response.data;
  const failure = response?.success ? undefined : response;
  throw new IpcError(failure?.error ?? 'No response', {
    code: failure?.error_code ?? 'source_unavailable',
  });
}

export const aiChatErrorCode = (error: unknown): string =>
  (error instanceof IpcError && error.code) || 'source_unavailable';

/** Nobody waits for the acknowledgement: a late reply is dropped either way. */
export function cancelAiChat(contextId: string): void {
  bridge()
    ?.chat.cancel(contextId)
    .catch(() => {});
}

export const onAiEvent = (name: 'onAiChanged' | 'onAiChatInvalidated', run: () => void): Release =>
  bridge()?.[name](run) ?? (() => {});
