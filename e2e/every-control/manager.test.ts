/*
 * Walks two screens in English as a manager, with the server "is gone".
 */
import { ControlWalk } from '../support/walk/control-walk';
import { signedInAs } from '../support/workstation';

const manager = signedInAs('manager');

new ControlWalk(manager, 'manager', 'Felix').declare([
  { language: 'en', server: 'is gone', screens: ['analytics-portfolio', 'habits'] },
]);
