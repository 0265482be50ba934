import { failureText } from '@shared/core/failure-text';
import { asRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { type DemoServer, startDemoServer } from './server';

const DEFAULT_PORT = 4300;
const DEFAULT_SNAPSHOT = '.cache/demo.json';
/** A server that is killed forgets no more than this: not the session of a signed-in workstation. */
const SAVE_EVERY_MS = 5000;
/** The data cover the days before they were seeded; after that they look abandoned. */
const FRESH_DAYS = 14;

const { env } = process;
const port = Number(env.QUORVANDEL_DEMO_PORT ?? DEFAULT_PORT);
const size = env.QUORVANDEL_DEMO_SIZE === 'large' ? 'large' : 'company';
const snapshot = env.QUORVANDEL_DEMO_SNAPSHOT || DEFAULT_SNAPSHOT;
// Each size keeps its own state.
const snapshotPath = size === 'large' ? `${snapshot}.large` : snapshot;

function introduce({ url, accounts, seededAt }: DemoServer): void {
  const width = Math.max(...accounts.map(({ email }) => email.length));
  console.log(`The demo's coaching server listens at ${url}`);
  console.log(`Sign in with the password ${accounts[0]?.password} (tab "Passwort") as one of:`);
  for (const { email, role, name } of accounts) {
    const note = role === 'client' ? 'client, may not use the workstation' : role;
    console.log(`  ${email.padEnd(width)}  ${name} (${note})`);
  }
  const days = Math.floor((Date.now() - seededAt.getTime()) / DAY_MS);
  if (days > FRESH_DAYS) {
    console.log(`Its data are ${days} days old. Delete ${snapshotPath} for a company of today.`);
  }
}

const complaints = new Set<string>();

/** A full disk is not a reason to stop serving, nor to say so every few seconds. */
function complain(failure: unknown): void {
  const reason = failureText(failure);
  if (complaints.has(reason)) return;
  complaints.add(reason);
  console.error(`The server's state cannot be saved: ${reason}`);
}

function keep(server: DemoServer): void {
  try {
    server.save();
  } catch (failure) {
    complain(failure);
  }
}

try {
  const server = await startDemoServer({
    port,
    size,
    remember: 100,
    onMail: (email, code) => console.log(`Mail to ${email}: your sign-in code is ${code}`),
    snapshotPath,
  });
  introduce(server);
  setInterval(() => keep(server), SAVE_EVERY_MS).unref();
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => {
      void server
        .close()
        .catch(complain)
        .finally(() => process.exit());
    });
  }
} catch (failure) {
  const reason = failureText(failure);
  console.error(`The demo's coaching server cannot start: ${reason}`);
  if (asRecord(failure).code === 'EADDRINUSE') {
    console.error('QUORVANDEL_DEMO_PORT names another port, if what listens there must stay.');
  }
  process.exitCode = 1;
}
