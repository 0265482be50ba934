import { runApplication } from './running-application';
import { signInAs } from './sign-in';

/** Shows on a machine without a display what the application looks like. */
const app = await runApplication({ size: 'company' });
const signIn = await app.window('sign-in');
await app.picture(signIn, 'sign-in');
const main = await signInAs(app, 'trainer');
await main.locator('[data-coach-tour="nav-clients"]').click();
await main.getByRole('button', { name: /^Aylin/ }).click();
await main.getByRole('article').first().waitFor();
await app.picture(main, 'clients');
await app.release();
console.log('The windows are pictured in screenshots/: sign-in.png and clients.png');
process.exit(0);
