/*
 * Shows a client's name as a button that opens the client's tab. The name found for the id serves
 * both as the text and for the request of the tab.
 */
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** A client's name, which leads to the client. */
export function ClientLink({ clientId }: { clientId: string }) {
  const name = usePersonNameResolver()(clientId);
  return (
    <button
      type="button"
      onClick={() => openTab(clientTab(clientId, name))}
      className="wrap-anywhere text-left underline decoration-edge underline-offset-4 hover:decoration-current"
    >
      {name}
    </button>
  );
}
