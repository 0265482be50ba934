/*
 * Walks the tab screens listed for the trainer role, then one client's panels, in English and the
 * light theme.
 */
import { tabScreensOf } from '../support/walk/screens';
import { Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

const trainer = signedInAs('trainer');
const walk = new Walk(trainer, {
  name: 'trainer',
  role: 'trainer',
  language: 'en',
  theme: 'light',
});

walk.tabs(tabScreensOf('trainer'), { client: 'Felix Seidel' });
walk.panels('Felix Seidel');
