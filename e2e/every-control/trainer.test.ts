/*
 * Walks the trainer's screens in English with an answering server, and one chat in German with a
 * slow one.
 */
import { ControlWalk } from '../support/walk/control-walk';
import { signedInAs } from '../support/workstation';

const trainer = signedInAs('trainer');

new ControlWalk(trainer, 'trainer', 'Felix').declare([
  {
    language: 'en',
    server: 'answers',
    screens: ['notifications', 'nutrition-template', 'task-board'],
  },
  { language: 'de', server: 'is slow', screens: ['chat-conversation'] },
]);
