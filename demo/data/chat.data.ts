import type { Client, DataContext, StaffMember } from './demo-data';
import { between, pick, type Seed } from './seed';

const FROM_CLIENTS = [
  'Hi! Das Training gestern lief super.',
  'Kann ich die Einheit von Mittwoch auf Donnerstag schieben?',
  'Mein Knie zwickt etwas, soll ich die Ausfallschritte weglassen?',
  'Danke für den neuen Plan!',
  'Wie viel Eiweiß war noch mal das Ziel?',
];

const FROM_STAFF = [
  'Klar, verschieb sie einfach im Kalender.',
  'Stark! Nächste Woche legen wir 2,5 kg drauf.',
  'Lass sie diese Woche weg und schick mir bitte ein Video.',
  'Denk an dein Schlafprotokoll.',
  'Gern! Melde dich, wenn etwas nicht passt.',
];

interface Line {
  readonly sender: { readonly id: string; readonly name: string };
  readonly content: string;
  readonly day: number;
  readonly hour: number;
}

/** Conversations between clients and their trainers, and one of the whole team. */
export function fill(context: DataContext): void {
  const { people, seed } = context;
  const staff = [people.owner, people.manager, ...people.trainers];
  for (const [index, client] of people.clients.slice(0, 18).entries()) {
    const trainer = staff.find(({ id }) => id === client.trainerId);
    if (client.active && trainer) addDirect(context, client, trainer, index);
  }
  const team = ['Montag um neun Teamrunde?', 'Passt!', 'Bin dabei.', 'Ich bringe Kaffee mit.'];
  addConversation(context, seed.id('chat', 'team'), {
    members: staff,
    title: 'Team Nordhang',
    lines: team.map((content, index) => ({
      sender: staff[index % staff.length] ?? people.owner,
      content,
      day: -1,
      hour: 9 + index,
    })),
    unread: 1,
  });
}

function addDirect(
  context: DataContext,
  client: Client,
  trainer: StaffMember,
  index: number,
): void {
  const dice = context.seed.dice('chat', index);
  const count = between(dice, 4, 16);
  const lines = Array.from({ length: count }, (_, place): Line => {
    const isClient = place % 2 === 0;
    return {
      sender: isClient ? client : trainer,
      content: pick(dice, isClient ? FROM_CLIENTS : FROM_STAFF),
      // A question is answered on the same day; the last regular pair is yesterday's.
      day: Math.floor(place / 2) - Math.ceil(count / 2) - (index % 4),
      hour: 8 + (place % 2) * 4,
    };
  });
  addConversation(context, context.seed.id('chat', client.id), {
    members: [trainer, client],
    title: '',
    lines:
      index % 3 === 0
        ? [...lines, { sender: client, content: pick(dice, FROM_CLIENTS), day: 0, hour: 6 }]
        : lines,
    unread: index % 3 === 0 ? 1 : 0,
    contractId: client.contractId,
  });
}

interface Conversation {
  readonly members: readonly { readonly id: string }[];
  readonly title: string;
  readonly lines: readonly Line[];
  /** Messages that the first member has not read yet. */
  readonly unread: number;
  readonly contractId?: string;
}

function addConversation(context: DataContext, conversation_id: string, chat: Conversation): void {
  const { seed, add } = context;
  const { members, title, lines, unread, contractId = null } = chat;
  const [first] = members;
  const instants = lines.map((line) => timeOf(seed, line));
  const last = instants.at(-1) ?? seed.instant(0);
  const is_group = title !== '';
  const row = { title, is_group, is_archived: false, created_by: first?.id, last_message_at: last };
  add('chat_conversations', { id: conversation_id, ...row, client_contract_id: contractId }, last);
  for (const [place, { id: user_id }] of members.entries()) {
    const role = is_group && place === 0 ? 'admin' : 'member';
    const member = {
      conversation_id,
      user_id,
      role,
      is_active: true,
      joined_at: seed.instant(-90),
    };
    const unread_count = place === 0 ? unread : 0;
    const id = seed.id('chat-member', conversation_id, user_id);
    add('chat_conversation_participants', { id, ...member, unread_count }, last);
  }
  for (const [place, { sender, content }] of lines.entries()) {
    const seen = place < lines.length - unread;
    const message = { conversation_id, sender_id: sender.id, sender_name: sender.name, content };
    const state = { status: seen ? 'read' : 'delivered', is_edited: false, is_pinned: false };
    const id = seed.id('chat-message', conversation_id, place);
    add('chat_messages', { id, ...message, ...state }, instants[place] ?? last);
  }
}

const timeOf = (seed: Seed, { day, hour }: Line) => seed.instant(day, hour, 10);
