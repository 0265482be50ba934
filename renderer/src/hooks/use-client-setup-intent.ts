import { createContext, useContext, useEffect, useEffectEvent, useRef } from 'react';
import type { ClientPanelId } from '@/lib/client-panels';
import type { Id } from '@/lib/query/keys/key';

/** Asks a panel to open one of its editors. A panel never saves or publishes because of it. */
export interface ClientSetupIntent {
  readonly panelId: ClientPanelId;
  readonly action: 'review' | 'create' | 'edit' | 'schedule' | 'publish';
  readonly entityId?: string | undefined;
  readonly startDate?: string | undefined;
  readonly contractId?: string | undefined;
}

export interface ClientSetupRequest extends ClientSetupIntent {
  readonly requestId: string;
}

export const ClientSetupActionContext = createContext<{
  readonly clientId: string;
  readonly request: ClientSetupRequest | undefined;
} | null>(null);

export function useClientSetupIntent(
  panelId: ClientPanelId,
  clientId: string,
  contractId: Id,
): ClientSetupRequest | undefined {
  const setup = useContext(ClientSetupActionContext);
  const request = setup?.clientId === clientId ? setup.request : undefined;
  if (request?.panelId !== panelId) return undefined;
  return !request.contractId || request.contractId === contractId ? request : undefined;
}

/** Calls `act` once per request. Pass no request until the panel is ready to act on it. */
export function useOncePerRequest(
  request: ClientSetupRequest | undefined,
  act: (request: ClientSetupRequest) => void,
): void {
  const handled = useRef<string>(undefined);
  const onRequest = useEffectEvent(act);
  useEffect(() => {
    if (!request || handled.current === request.requestId) return;
    handled.current = request.requestId;
    onRequest(request);
  }, [request]);
}
