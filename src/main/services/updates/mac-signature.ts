/*
 * Asks macOS `codesign` about the application bundle around an executable and searches its report
 * for a Developer ID authority.
 */
import { execFile } from 'node:child_process';
import { resolve } from 'node:path';

const CODESIGN_TIMEOUT_MS = 10_000;

/** Whether the bundle around `<name>.app/Contents/MacOS/<executable>` has a Developer ID. */
export async function macBundleIsSigned(execPath: string): Promise<boolean> {
  const bundle = resolve(execPath, '../../..');
  if (!bundle.endsWith('.app')) return false;
  // Does not reject: a failure or timeout yields output without the authority line, which counts
  // as unsigned. Both streams are joined because `codesign` writes these details to stderr.
  const output = await new Promise<string>((done) => {
    const args = ['-dv', '--verbose=2', bundle];
    execFile('/usr/bin/codesign', args, { timeout: CODESIGN_TIMEOUT_MS }, (_, stdout, stderr) =>
      done(`${stdout}\n${stderr}`),
    );
  });
  return /^Authority=Developer ID Application:/m.test(output);
}
