import type { DemoSizeName } from '../../demo/data/demo-data';
import { type RunningApplication, runApplication } from '../../e2e/support/running-application';
import type { Figure } from './figure';

/** Measures the whole application in real windows, beside the demo's server. */
export async function onApplication(
  size: DemoSizeName,
  measure: (app: RunningApplication) => Promise<readonly Figure[]>,
): Promise<readonly Figure[]> {
  const app = await runApplication({ size });
  try {
    return await measure(app);
  } finally {
    await app.release();
  }
}
