import { type DemoServer, startDemoServer } from './server';

const DEFAULT_PORT = 4300;
const SAVE_EVERY_MS = 60_000;

const { env } = process;
const port = Number(env.QUORVANDEL_DEMO_PORT ?? DEFAULT_PORT);
const size = env.QUORVANDEL_DEMO_SIZE === 'large' ? 'large' : 'company';
const snapshot = env.QUORVANDEL_DEMO_SNAPSHOT;

function introduce({ url, accounts }: DemoServer): void {
  const width = Math.max(...accounts.map(({ email }) => email.length));
  console.log(`The demo's coaching server listens at ${url}`);
  console.log(`Sign in with the password ${accounts[0]?.password} as one of:`);
  for (const { email, role, name } of accounts) {
    const note = role === 'client' ? 'client, may not use the workstation' : role;
    console.log(`  ${email.padEnd(width)}  ${name} (${note})`);
  }
}

try {
  const server = await startDemoServer({
    port,
    size,
    remember: 100,
    onMail: (email, code) => console.log(`Mail to ${email}: your sign-in code is ${code}`),
    // Each size keeps its own state.
    ...(snapshot && { snapshotPath: size === 'large' ? `${snapshot}.large` : snapshot }),
  });
  introduce(server);
  setInterval(() => server.save(), SAVE_EVERY_MS).unref();
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void server.close().then(() => process.exit()));
  }
} catch (failure) {
  const reason = failure instanceof Error ? failure.message : String(failure);
  console.error(`The demo's coaching server cannot start: ${reason}`);
  process.exitCode = 1;
}
