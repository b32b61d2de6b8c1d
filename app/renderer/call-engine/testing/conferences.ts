/*
 * Opens a conference on a local test server and lets a test join it as several people from one
 * page. Each `join` is admitted under its own token and gets its own session, microphone and
 * camera, while the server and conference are shared. What a member's listener hears goes into
 * `events`, and what it sent can be read back from the server's requests.
 */
import { expect, onTestFinished } from 'vitest';
import { startTestServer } from '../../../../tests/support/page/testServer';
import {
  Camera,
  type Conference,
  Microphone,
  type Participant,
  SessionListener,
  SessionOptions,
  VeskoSDK,
  VeskoSDKOptions,
} from '../library';
import { PATIENTLY } from './sights';

export type Member = Awaited<ReturnType<Awaited<ReturnType<typeof openTestConference>>['join']>>;

/** A conference at a local server of this test's own. Everybody who joins is a session of this page. */
export async function openTestConference() {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const server = await startTestServer();
  const { id, uri } = await server.knobs.openConference('Weekly sync');

  async function join(name: string, options = new SessionOptions()) {
    const { id: participantId, token } = await server.knobs.admitToConference(id, { name });
    const session = await VeskoSDK.join(uri, token, options);
    const conference = session.getConference() as Conference;
    const events: string[] = [];
    session.setListener(notingListener(events));
    const microphone = new Microphone(VeskoSDK.getDeviceRegistry(), 'default', '');
    const camera = new Camera(VeskoSDK.getDeviceRegistry(), 'default', '');
    conference.getMe().setMediaStream(VeskoSDK.createMediaStream(microphone, camera));
    // Registered within `join`, so each member cleans up after itself. The session is left first,
    // while its devices still exist.
    onTestFinished(() => {
      VeskoSDK.exit2(session);
      microphone.destroy();
      camera.destroy();
    });

    return {
      id: participantId,
      token,
      session,
      conference,
      me: conference.getMe(),
      microphone,
      camera,
      /** What the listener was told: "onParticipantJoined Ben", "onSessionStateChanged FAILED". */
      events,
      /** This member's record of somebody else, once there is one. */
      async meets(other: { id: string }): Promise<Participant> {
        await expect.poll(() => conference.getParticipantById(other.id), PATIENTLY).not.toBeNull();
        return conference.getParticipantById(other.id) as Participant;
      },
      /** Each offer so far, cut into its sections. */
      async offers(): Promise<string[][]> {
        const requests = await server.requests(`/${id}/`);
        // The token tells this member's offers from those of others in the same conference. The
        // split keeps each "m=" line at the head of its section: an offer with one audio and one
        // video section gives three strings, the first being the part before any media.
        return requests
          .filter(({ method, headers }) => method === 'POST' && headers.authorization === `Bearer ${token}`)
          .map(({ body }) => (body as { sdp: string }).sdp.split(/^(?=m=)/m));
      },
    };
  }

  return { server, knobs: server.knobs, id, uri, join };
}

function notingListener(events: string[]): Partial<SessionListener> {
  // Strings stay as they are; objects give their name, else their state. A null gives undefined,
  // which `join` writes as nothing, so the note then ends in a space.
  const describe = (value: string | { getName?(): string; getState?(): string } | null) =>
    typeof value === 'string' ? value : (value?.getName?.() ?? value?.getState?.());
  // Reads the methods off the class itself, so a new "on…" method there is noted without a change
  // here.
  const names = Object.getOwnPropertyNames(SessionListener.prototype).filter((name) => name.startsWith('on'));
  return Object.fromEntries(
    names.map((name) => [name, (...values: string[]) => events.push([name, ...values.map(describe)].join(' '))]),
  );
}
