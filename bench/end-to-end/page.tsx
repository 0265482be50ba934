import { useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { ipc } from '@/lib/ipc';
import { createQueryClient } from '@/lib/query/query-client';
import { QueryClientProvider } from '@/lib/query/view-query';
import { latestNotesOf } from '../measuring/notes';
import { milliseconds } from '../measuring/times';

/** Milliseconds of one page of rows. */
export interface PageTimes {
  /** Until the page's script holds the response. */
  readonly answered: number;
  /** From the choice of a client until the notes are in the document. */
  readonly shown: number;
}

declare global {
  /** Takes the times for one client. */
  var timeNotesOf: (client: string) => Promise<PageTimes>;
}

let choose: (client: string) => void;
let onShown: () => void;

function Notes() {
  const [client, setClient] = useState('');
  choose = setClient;
  const { data } = useEntityPageAdvanced('clientNotes', latestNotesOf(client), {
    enabled: client !== '',
    // Each choice sends a new request.
    gcTime: 0,
  });
  useLayoutEffect(() => {
    if (data) onShown();
  }, [data]);
  return (
    <ul>
      {data?.items.map(({ id, content }) => (
        <li key={id}>{content}</li>
      ))}
    </ul>
  );
}

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');
createRoot(root).render(
  <QueryClientProvider client={createQueryClient()}>
    <Notes />
  </QueryClientProvider>,
);

globalThis.timeNotesOf = async (client) => ({
  answered: await milliseconds(() =>
    ipc.entity('clientNotes').getPageAdvanced(latestNotesOf(client)),
  ),
  shown: await milliseconds(
    () =>
      new Promise<void>((resolve) => {
        onShown = resolve;
        // As urgent as a click.
        flushSync(() => choose(client));
      }),
  ),
});
