/*
 * Supplies the texts for the conversation view and its dialogs, panel and composer as plain data.
 * Each text is a pair, English first and German second, in a tree whose path is the key given to
 * `t`, as in `chat.composer.placeholder`. `satisfies` checks the tree against `Words` without
 * widening it, so the exact keys remain visible to the type system.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The position in a pair decides the language, so swapping two entries raises no type error. Names
 * in double braces must be the same in both halves and match what the caller passes: `missed` is
 * given `names`, already joined with commas. Endings `_one` and `_other` are plural forms that
 * i18next picks by `count`, while callers use the bare key: `chat.groupInfo.members` with count 1
 * gives "1 member", with 3 "3 members". The typing texts need a `count` beside `names` for the
 * same reason. Renaming a key means changing its callers, some of which choose between two keys at
 * run time.
 */
export const words = {
  chat: {
    conversationDeletedHint: [
      'Its messages are no longer available to anyone.',
      'Die Nachrichten sind für niemanden mehr verfügbar.',
    ],
    conversationUnavailable: [
      'This conversation is not available',
      'Diese Unterhaltung ist nicht verfügbar',
    ],
    empty: {
      title: ['No conversation selected', 'Keine Unterhaltung ausgewählt'],
      description: [
        'Choose one from the list, or start a new one.',
        'Wähle eine aus der Liste oder beginne eine neue.',
      ],
      newConversation: ['Start a conversation', 'Unterhaltung beginnen'],
    },
    noMessages: ['No messages yet', 'Noch keine Nachrichten'],
    noMessagesHint: ['Write the first one below.', 'Schreibe unten die erste.'],
    messageNotFound: [
      'This message is no longer available',
      'Diese Nachricht ist nicht mehr verfügbar',
    ],
    earlierMessage: ['Earlier message', 'Frühere Nachricht'],
    edited: ['edited', 'bearbeitet'],
    typing_one: ['{{names}} is typing', '{{names}} schreibt'],
    typing_other: ['{{names}} are typing', '{{names}} schreiben'],
    status: {
      sending: ['Sending', 'Wird gesendet'],
      sent: ['Sent', 'Gesendet'],
      delivered: ['Delivered', 'Zugestellt'],
      read: ['Read', 'Gelesen'],
      failed: ['Not sent', 'Nicht gesendet'],
    },
    actions: {
      openClient: ['Open client', 'Klient öffnen'],
      react: ['React', 'Reagieren'],
      reply: ['Reply', 'Antworten'],
      forward: ['Forward', 'Weiterleiten'],
      pin: ['Pin', 'Anheften'],
      unpin: ['Unpin', 'Lösen'],
      sendAgain: ['Send again', 'Erneut senden'],
      jumpToNewest: ['Go to the newest message', 'Zur neuesten Nachricht'],
      archiveConversation: ['Archive', 'Archivieren'],
      unarchiveConversation: ['Unarchive', 'Wiederherstellen'],
      exportConversation: ['Export conversation', 'Unterhaltung exportieren'],
      deleteConversation: ['Delete group', 'Gruppe löschen'],
    },
    pinned: {
      label: ['Pinned', 'Angeheftet'],
      jump: ['Go to the pinned message', 'Zur angehefteten Nachricht'],
    },
    composer: {
      placeholder: ['Write a message', 'Nachricht schreiben'],
      hint: [
        'Enter to send · Shift+Enter for a new line',
        'Enter zum Senden · Umschalt+Enter für eine neue Zeile',
      ],
      attach: ['Attach a file', 'Datei anhängen'],
      sendFile: ['Send a file', 'Datei senden'],
      sendingFile: [
        'A file is being sent. You can send your text afterwards.',
        'Eine Datei wird gesendet. Deinen Text kannst du danach senden.',
      ],
      editing: ['Editing message', 'Nachricht bearbeiten'],
      goneWhileEditing: [
        'The message was deleted while you were editing it:',
        'Die Nachricht wurde gelöscht, während du sie bearbeitet hast:',
      ],
      mention: ['Mention someone', 'Jemanden erwähnen'],
      unsent: ['This message has not been sent yet.', 'Diese Nachricht wurde noch nicht gesendet.'],
      undeliverable: [
        'This can no longer be sent. Copy what you still need.',
        'Das lässt sich nicht mehr senden. Kopiere, was du noch brauchst.',
      ],
    },
    deleteMessage: {
      title: ['Delete this message?', 'Diese Nachricht löschen?'],
      message: [
        'It is removed for everyone in the conversation.',
        'Die Nachricht wird für alle in der Unterhaltung entfernt.',
      ],
      notSent: ['It was not sent.', 'Die Nachricht wurde nicht gesendet.'],
    },
    deleteConversation: {
      title: ['Delete this group?', 'Diese Gruppe löschen?'],
      message: [
        '“{{name}}” and all its messages are removed for every member.',
        '„{{name}}“ und alle Nachrichten darin werden für alle Mitglieder entfernt.',
      ],
    },
    export: {
      saved: ['Conversation exported', 'Unterhaltung exportiert'],
      fileType: ['Text file', 'Textdatei'],
    },
    forward: {
      title: ['Forward message', 'Nachricht weiterleiten'],
      send: ['Forward', 'Weiterleiten'],
      sending: ['Forwarding …', 'Wird weitergeleitet …'],
      missed: ['Not forwarded to: {{names}}', 'Nicht weitergeleitet an: {{names}}'],
    },
    readReceipts: {
      title: ['Read by', 'Gelesen von'],
      none: ['Nobody has read this message yet', 'Noch niemand hat diese Nachricht gelesen'],
    },
    groupInfo: {
      title: ['Group info', 'Gruppeninfo'],
      members_one: ['{{count}} member', '{{count}} Mitglied'],
      members_other: ['{{count}} members', '{{count}} Mitglieder'],
      changePicture: ['Change picture', 'Bild ändern'],
      name: ['Group name', 'Gruppenname'],
      admin: ['Admin', 'Admin'],
      add: ['Add a member', 'Mitglied hinzufügen'],
      promote: ['Make {{name}} an admin', '{{name}} zum Admin machen'],
      demote: ['Remove admin rights from {{name}}', '{{name}} die Adminrechte entziehen'],
      leave: ['Leave group', 'Gruppe verlassen'],
      leaveTitle: ['Leave this group?', 'Diese Gruppe verlassen?'],
      leaveMessage: [
        'You will no longer receive its messages.',
        'Du erhältst ihre Nachrichten dann nicht mehr.',
      ],
    },
  },
} satisfies Words;
