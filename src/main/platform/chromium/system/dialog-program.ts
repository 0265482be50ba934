import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { asRecord } from '@shared/core/guards';

/**
 * A program that opens a dialog of the system. Texts travel as arguments or in the environment,
 * never inside a script.
 */
export interface DialogProgram {
  readonly program: string;
  readonly args: readonly string[];
  readonly env?: Readonly<Record<string, string>>;
}

/**
 * What the first program that works here printed: nothing when the user cancelled. Null when none
 * works.
 */
export async function runDialog(programs: readonly DialogProgram[]): Promise<string | null> {
  for (const { program, args, env } of programs) {
    try {
      const options = { env: { ...process.env, ...env }, windowsHide: true };
      const { stdout } = await promisify(execFile)(program, [...args], options);
      return stdout.replace(/\r?\n$/, '');
    } catch (error) {
      // The Linux programs report a cancel with status 1; anything else means "can't ask".
      if (process.platform === 'linux' && asRecord(error).code === 1) return '';
    }
  }
  return null;
}
