/*
 * Walks the owner's screens twice: in German while the server answers, in English while it
 * refuses.
 */
import { ControlWalk } from '../support/walk/control-walk';
import { signedInAs } from '../support/workstation';

const owner = signedInAs('owner');

new ControlWalk(owner, 'owner', 'Aylin').declare([
  { language: 'de', server: 'answers', screens: ['admin-client-groups', 'admin-company'] },
  { language: 'en', server: 'refuses', screens: ['kb-browser'] },
]);
