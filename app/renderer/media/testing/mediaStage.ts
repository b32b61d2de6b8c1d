/*
 * Gives media tests a signed-in server stage with a group chat, ways to send samples and show them
 * as items, and recorders for events and dialogs. A hook makes a new chat and starts the photo
 * gallery for each test. The helpers are attached once and look up the server and the chat when
 * called, so they work only inside a running test.
 */
import { beforeEach, onTestFinished } from 'vitest';
import type { Knobs } from '../../../../local-server';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { ChatModel, type ChatRoom } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { type MessageAttributes, MessageModel } from '../../records/messages';
import { hearDialogs, type ServerStage, type StageOptions, stageWithServerEachTest } from '../../testing';
import { ImageGalleryService, type MediaMessageOptions, MediaMessageView } from '..';

type SampleKind = Parameters<Knobs['sendSample']>[2];

export interface MediaStage extends ServerStage {
  chat: ChatModel;
  /** Ben sends these into the room, oldest first. */
  receive(kind: SampleKind, ...names: string[]): Promise<MessageAttributes[]>;
  /** An item as a bubble would make it. */
  showItem(record: object | undefined, options?: MediaMessageOptions): MediaMessageView;
  changeRoom(changes: ChatRoom): void;
}

/** Anna is signed in and has a group open. */
export function mediaStageEachTest(options?: Omit<StageOptions, 'server'>): MediaStage {
  // The cast runs ahead of the facts: "chat" is undefined until the hook has run, so read it from
  // the stage inside the test.
  const stage = stageWithServerEachTest(options) as MediaStage;
  beforeEach(async () => {
    await stage.signIn();
    stage.chat = new ChatModel(groupEntry(stage.server.roomId), { parse: true });
    ImageGalleryService.init();
    // The gallery counts its screens, so each init needs its destroy, or its listeners would live
    // on into the next test.
    stage.onClose(() => ImageGalleryService.destroy());
  });

  stage.receive = async (kind, ...names) => {
    const { knobs, accounts, roomId } = stage.server;
    const records = [];
    // Awaited one by one, so that the messages are sent in the order of the names.
    for (const name of names) records.push(await knobs.sendSample(accounts[1].id, `3-${roomId}`, kind, name));
    return records as MessageAttributes[];
  };
  stage.showItem = (record, itemOptions) => {
    const model = new MessageModel(record, { parse: true });
    const { messageMediaType: mediaType } = model.toJSON();
    return stage.show(new MediaMessageView({ model, mediaType, chatModel: stage.chat, ...itemOptions }));
  };
  stage.changeRoom = (changes) => stage.chat.handleModelChange({ roomID: stage.chat.get('roomID'), ...changes });
  return stage;
}

function heard(source: object, name: keyof typeof APP_EVENTS): unknown[] {
  // Handed out empty and filled later: the test looks into this same array after the event.
  const payloads: unknown[] = [];
  const listener = (payload: unknown) => payloads.push(payload);
  const emitter = source as Backbone.Events;
  emitter.on(APP_EVENTS[name], listener);
  onTestFinished(() => void emitter.off(APP_EVENTS[name], listener));
  return payloads;
}

/** The first value of each raising of this event, from now until the test ends. */
export const heardOnBus = (name: keyof typeof APP_EVENTS) => heard(eventBus, name);

/** The questions and alerts from now on. */
export function askedPopups(): unknown[] {
  const asked: unknown[] = [];
  hearDialogs((dialog) => asked.push(dialog));
  return asked;
}
