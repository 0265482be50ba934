import type { ClientPanelId } from '@/lib/client-panels';

/** Opens a panel of the client's workspace and scrolls to it. */
export type OpenPanel = (panelId: ClientPanelId) => void;
