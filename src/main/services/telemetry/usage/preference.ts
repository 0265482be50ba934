import { mkdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { asRecord } from '@shared/core/guards';
import { desktop } from '../../../platform/current';
import { writeFileAtomically } from '../../atomic-file';

const file = () => join(desktop().app.userData, 'telemetry', 'product-usage.json');

/** On until the user says otherwise. A file that can't be read may hold an opt-out. */
export function readUsagePreference(): boolean {
  try {
    return asRecord(JSON.parse(readFileSync(file(), 'utf8'))).enabled !== false;
  } catch (error) {
    return asRecord(error).code === 'ENOENT';
  }
}

export function writeUsagePreference(enabled: boolean): void {
  mkdirSync(dirname(file()), { recursive: true });
  writeFileAtomically(file(), JSON.stringify({ enabled }));
}
