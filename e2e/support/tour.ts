import { readdirSync } from 'node:fs';
import { runApplication } from './running-application';
import { signInAs } from './sign-in';

/** Shows on a machine without a display what the application looks like. */
const app = await runApplication({ size: 'company' });
const signIn = await app.window('sign-in');
await app.picture(signIn, 'sign-in');
const main = await signInAs(app, 'trainer');
await main.getByRole('list').first().waitFor();
await app.picture(main, 'clients');
await app.release();
console.log(`Pictures of the windows: ${readdirSync('screenshots').join(', ')} in screenshots/`);
process.exit(0);
