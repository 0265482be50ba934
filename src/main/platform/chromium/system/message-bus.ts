import { connect } from 'node:net';

/** On a busy machine, as at a login, the bus takes seconds. */
const PATIENCE_MS = 10_000;

/**
 * Whether the Linux session's message bus accepts a new program but never greets it. What connects
 * to such a bus through its library is blocked for good, so it has to be asked first. A bus that is
 * missing or refuses is for that library to report.
 */
export function messageBusHangs(
  address = process.env.DBUS_SESSION_BUS_ADDRESS,
  patience = PATIENCE_MS,
): Promise<boolean> {
  const path = /^unix:path=([^,;]+)/.exec(address ?? '')?.[1];
  if (!path) return Promise.resolve(false);
  return new Promise((resolve) => {
    const socket = connect(decodeURIComponent(path));
    const settle = (hangs: boolean) => {
      socket.destroy();
      resolve(hangs);
    };
    socket.setTimeout(patience, () => settle(true));
    socket.once('data', () => settle(false));
    socket.once('error', () => settle(false));
    socket.once('end', () => settle(false));
    // Asks which ways of signing in there are.
    socket.write('\0AUTH\r\n');
  });
}
