import type { ClientPanelId } from '@/features/clients/lib/panel-ids';

/** Opens a panel of the client's workspace and scrolls to it. */
export type OpenPanel = (panelId: ClientPanelId) => void;
