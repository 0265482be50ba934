import { ServerClock } from '../clock';
import { localCertificate } from './certificate';
import { Faults } from './faults';
import { Journal } from './journal';
import { Listener } from './listener';
import { unauthorized } from './refusal';
import { type Route, RouteTable } from './routes';

/**
 * A host beside the server: with another name, over TLS, and with faults and a journal of its own.
 * It knows no access tokens, and nothing runs until it is opened.
 */
export class SideHost extends Listener {
  constructor(
    routes: readonly Route[],
    readonly faults = new Faults(),
    readonly journal = new Journal(1000),
  ) {
    const callerOf = () => {
      throw unauthorized();
    };
    const clock = new ServerClock();
    super({ clock, routes: new RouteTable(routes), faults, journal, callerOf }, true);
  }

  /** What a client must trust (PEM): as its `ca`, or in the file of `NODE_EXTRA_CA_CERTS`. */
  get certificate(): string {
    return localCertificate().cert;
  }
}
