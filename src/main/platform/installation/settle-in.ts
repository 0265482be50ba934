import { execFile } from 'node:child_process';
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { logger } from '@main/logger';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Installation } from './installation';
import { iconName } from './layout';
import { type RegistrationStep, registrationSteps } from './registration-steps';

const STEP_TIMEOUT_MS = 30_000;

/**
 * Tidies the installation and registers it with the system. Only for the instance that holds the
 * data folder. Never fails: the application works without either, and the next start tries again.
 */
export async function settleIn(installation: Installation, userData: string): Promise<void> {
  await installation
    .tidy()
    .catch((error: unknown) => logger.warn('[Install] Tidying up failed:', error));
  await register(installation, join(userData, 'registration.json')).catch((error: unknown) =>
    logger.warn('[Install] Registering with the system failed:', error),
  );
}

/** On the first start, and again when the installation has moved. */
async function register(installation: Installation, recordFile: string): Promise<void> {
  const { flavorId, appName } = BRAND_CONFIG;
  const { launcher, root } = installation;
  const icon = installation.lastingPath(join(root, iconName(process.platform)));
  const steps = registrationSteps(
    process.platform,
    { flavorId, appName, launcher, icon },
    { home: homedir(), env: process.env },
  );
  const record = JSON.stringify(steps);
  if ((await readFile(recordFile, 'utf8').catch(() => null)) === record) return;
  for (const step of steps) await perform(step);
  await writeFile(recordFile, record);
}

async function perform(step: RegistrationStep): Promise<void> {
  if ('run' in step) {
    await promisify(execFile)(step.run, step.args, { timeout: STEP_TIMEOUT_MS, windowsHide: true });
    return;
  }
  await mkdir(dirname('write' in step ? step.write : step.to), { recursive: true });
  await ('write' in step ? writeFile(step.write, step.text) : copyFile(step.copy, step.to));
}
