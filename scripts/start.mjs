// `npm start`: sets up whatever is missing, then opens the application beside a coaching server of
// this machine. `QUORVANDEL_API_URL` names another server. Without a display the same windows open
// on a virtual one, and screenshots are saved.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { buildWhenStale, installPackages, installSystemPrograms, root, run } from './setup.mjs';

// Beside the demo server, whoever tries the application should see the assistants too.
if (!process.env.QUORVANDEL_API_URL) process.env.QUORVANDEL_AI ??= 'mcp,chat';

installPackages();
await installSystemPrograms();
buildWhenStale();

const program = (name) => join(root, 'out', name, 'index.js');

if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
  console.log('There is no display here: the windows open on a virtual one.');
  run(process.execPath, [program('tour')]);
} else {
  const demo = process.env.QUORVANDEL_API_URL ? null : await startDemo();
  const keyring = demo && (await demoKeyring());
  const application = spawn(process.execPath, [program('main'), ...process.argv.slice(2)], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'pipe'],
    env: { ...process.env, ...(demo && { QUORVANDEL_API_URL: demo }), ...keyring?.env },
  });
  // Ctrl+C reaches the application by itself. It is waited for, since it saves what is open.
  process.on('SIGINT', () => {});
  for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => application.kill());
  // The application has log files of its own. Its last errors are shown only when it fails.
  let lastErrors = '';
  application.stderr.setEncoding('utf8').on('data', (text) => {
    lastErrors = (lastErrors + text).slice(-4000);
  });
  application.once('exit', async (status, signal) => {
    // It kills itself if its last work hangs. Any other signal than these is a crash.
    const hasFailed = status !== 0 && !['SIGTERM', 'SIGKILL'].includes(signal);
    if (hasFailed)
      console.error(`${lastErrors}The application ended with ${signal ?? `status ${status}`}.`);
    await keyring?.release();
    process.exit(hasFailed ? (status ?? 1) : 0);
  });
}

/** The demo's server prints how to sign in. One that is already running is reused. */
async function startDemo() {
  const port = process.env.QUORVANDEL_DEMO_PORT ?? '4300';
  const url = `http://127.0.0.1:${port}`;
  if (await isUp(url)) {
    console.log(`The demo's coaching server already runs at ${url}; it printed how to sign in.`);
    return url;
  }
  const server = spawn(process.execPath, [program('demo')], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
  });
  // Whatever ends this command: an application that never started, too.
  process.on('exit', () => server.kill());
  while (server.exitCode === null && !(await isUp(url)))
    await new Promise((resolve) => setTimeout(resolve, 50));
  // It has said why. Whatever else listens there isn't for the application to talk to.
  if (server.exitCode !== null) process.exit(1);
  return url;
}

/**
 * A display without a desktop session, as over SSH, has no keyring, and the application keeps nothing
 * without one. Invented data may have one whose password is in this repository.
 */
async function demoKeyring() {
  if (process.platform !== 'linux' || process.env.DBUS_SESSION_BUS_ADDRESS) return null;
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(join(root, 'e2e/support/keyring.ts'));
  return module.startKeyring(join(root, '.cache/keyring'));
}

/** Whatever else has the port may accept a connection and never reply. */
function isUp(url) {
  const signal = AbortSignal.timeout(5000);
  return fetch(`${url}/health/liveness`, { method: 'HEAD', signal }).then(
    (response) => response.ok,
    () => false,
  );
}
