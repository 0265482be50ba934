import type { UnknownRecord } from '@shared/core/guards';
import { addAttachments } from './chat-attachments';
import type { Client, DataContext, StaffMember } from './demo-data';
import { between, pick } from './seed';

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
  readonly minute?: number;
  readonly columns?: UnknownRecord;
  /** Quotes the line before it. */
  readonly isReply?: boolean;
  /** From everybody but the sender. */
  readonly reaction?: string;
}

const LONG_CONVERSATION = 300;
const FIRST_WITH_MANAGEMENT = 21;

/** Conversations between clients and staff, and one of the whole team. */
export function fill(context: DataContext): void {
  const { people, seed } = context;
  const staff = [people.owner, people.manager, ...people.trainers];
  for (const [index, client] of people.clients.slice(0, 18).entries()) {
    const trainer = staff.find(({ id }) => id === client.trainerId);
    if (client.active && trainer) addDirect(context, client, trainer, index);
  }
  for (const [place, member] of [people.owner, people.manager].entries()) {
    const index = FIRST_WITH_MANAGEMENT + place;
    const client = people.clients[index];
    if (client) addDirect(context, client, member, index);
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
      ...(index === 0 && { reaction: '👍' }),
    })),
    unread: 1,
  });
  addRunningGroup(context);
}

/** A trainer and some of her clients, who mention each other. */
function addRunningGroup(context: DataContext): void {
  const [trainer] = context.people.trainers;
  const runners = context.people.clients.filter(
    ({ active, trainerId }) => active && trainerId === trainer?.id,
  );
  const [first, second] = runners.slice(-2);
  if (!trainer || !first || !second) return;
  const mention = (sender: Line['sender'], { id, name }: Line['sender'], text: string) => ({
    sender,
    content: `@${name} ${text}`,
    columns: { mentioned_user_ids: [id] },
  });
  const lines = [
    { sender: trainer, content: 'Wer ist am Sonntag um neun dabei?', reaction: '👍' },
    mention(first, second, 'nimmst du mich mit?'),
    mention(second, trainer, 'wir kommen zu zweit.'),
  ];
  addConversation(context, context.seed.id('chat', 'running'), {
    members: [trainer, first, second],
    title: 'Lauftreff',
    lines: lines.map((line, place) => ({ ...line, day: -2, hour: 17, minute: place * 9 })),
    unread: 0,
  });
}

/** Everything that a message can be, in one afternoon. */
function featuredLines(context: DataContext, client: Client, trainer: StaffMember): Line[] {
  const files = addAttachments(context, client);
  const pin = { is_pinned: true, pinned_by: trainer.id, pinned_at: context.seed.instant(-1, 14) };
  const lines = [
    { sender: trainer, content: 'Dein Ziel bis Monatsende: 130 g Eiweiß am Tag.', columns: pin },
    { sender: trainer, content: '', columns: files.document },
    { sender: client, content: '', columns: files.image, reaction: '🔥' },
    { sender: client, content: '', columns: files.video },
    { sender: client, content: 'Passt die Tiefe so?' },
    { sender: trainer, content: 'Ja, genau so weiter!', isReply: true, reaction: '👍' },
    {
      sender: trainer,
      content: 'Hier fallen die Knie noch leicht nach innen.',
      columns: files.setVideo,
    },
    // Older apps wrote a caption like this one into every media message.
    { sender: client, content: '🎤 Voice message', columns: files.audio },
  ];
  return lines.map((line, place) => ({ ...line, day: -1, hour: 14, minute: place * 4 }));
}

function addDirect(
  context: DataContext,
  client: Client,
  trainer: StaffMember,
  index: number,
): void {
  const { seed, people } = context;
  const dice = seed.dice('chat', index);
  // The special cases belong to the trainer whom one signs in as.
  const [, talkative, archived] = people.clients.filter(
    ({ active, trainerId }) => active && trainerId === people.trainers[0]?.id,
  );
  const unread = index % 3 === 0 && client !== archived ? 1 : 0;
  const count = client === talkative ? LONG_CONVERSATION - unread : between(dice, 4, 16);
  const perDay = client === talkative ? 10 : 2;
  const lines = Array.from({ length: count }, (_, place): Line => {
    const isClient = place % 2 === 0;
    return {
      sender: isClient ? client : trainer,
      content: pick(dice, isClient ? FROM_CLIENTS : FROM_STAFF),
      // A question is answered on the same day; the last regular pair is yesterday's.
      day: Math.floor(place / perDay) - Math.ceil(count / perDay) - (index % 4),
      hour: 8 + ((place % perDay) * 8) / perDay,
    };
  });
  if (index === 0) lines.push(...featuredLines(context, client, trainer));
  if (unread) lines.push({ sender: client, content: pick(dice, FROM_CLIENTS), day: 0, hour: 6 });
  addConversation(context, seed.id('chat', client.id), {
    members: [trainer, client],
    title: '',
    lines,
    unread,
    contractId: client.contractId,
    isArchived: client === archived,
  });
}

interface Conversation {
  readonly members: readonly { readonly id: string }[];
  readonly title: string;
  readonly lines: readonly Line[];
  /** Messages that the first member has not read yet. */
  readonly unread: number;
  readonly contractId?: string;
  readonly isArchived?: boolean;
}

function addConversation(context: DataContext, conversation_id: string, chat: Conversation): void {
  const { seed, add } = context;
  const { members, title, lines, unread, contractId = null, isArchived = false } = chat;
  const [first] = members;
  const instants = lines.map(({ day, hour, minute = 10 }) => seed.instant(day, hour, minute));
  const last = instants.at(-1) ?? seed.instant(0);
  const is_group = title !== '';
  add(
    'chat_conversations',
    {
      id: conversation_id,
      title,
      is_group,
      is_archived: isArchived,
      created_by: first?.id,
      last_message_at: last,
      client_contract_id: contractId,
    },
    last,
  );
  for (const [place, { id: user_id }] of members.entries()) {
    const role = is_group && place === 0 ? 'admin' : 'member';
    const unread_count = place === 0 ? unread : 0;
    const id = seed.id('chat-member', conversation_id, user_id);
    add(
      'chat_conversation_participants',
      {
        id,
        conversation_id,
        user_id,
        role,
        is_active: true,
        joined_at: seed.instant(-90),
        unread_count,
      },
      last,
    );
  }
  const messageId = (place: number) => seed.id('chat-message', conversation_id, place);
  for (const [place, { sender, content, columns, isReply, reaction }] of lines.entries()) {
    const [id, at] = [messageId(place), instants[place] ?? last];
    const seen = place < lines.length - unread;
    const reply_to_id = isReply ? messageId(place - 1) : null;
    add(
      'chat_messages',
      {
        id,
        conversation_id,
        sender_id: sender.id,
        sender_name: sender.name,
        content,
        status: seen ? 'read' : 'delivered',
        is_edited: false,
        is_pinned: false,
        reply_to_id,
        ...columns,
      },
      at,
    );
    const readers = members.filter(
      (member) => member.id !== sender.id && (seen || member !== first),
    );
    for (const { id: user_id } of readers) {
      const mark = (kind: string) => ({ id: seed.id(kind, id, user_id), message_id: id, user_id });
      add('chat_message_read_receipts', { ...mark('chat-receipt'), read_at: at }, at);
      if (reaction)
        add('chat_message_reactions', { ...mark('chat-reaction'), emoji: reaction }, at);
    }
  }
}
