import type { DemoServer } from './server';

/** Who can sign in to the demo company, and how. */
export function signInHelp(accounts: DemoServer['accounts']): string {
  const width = Math.max(...accounts.map(({ email }) => email.length));
  return [
    `Sign in with the password ${accounts[0]?.password} as one of:`,
    ...accounts.map(({ email, role, name }) => {
      const note = role === 'client' ? 'client, may not use the workstation' : role;
      return `  ${email.padEnd(width)}  ${name} (${note})`;
    }),
  ].join('\n');
}
