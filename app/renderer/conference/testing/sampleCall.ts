import { drawPicture } from '../../../../local-server/people/pictures';
import { samplePeople } from '../../../../local-server/people/samplePeople';
import { drawPersonInRoom, drawSlide } from '../../../../scripts/assets/callScenes';
import { ConferenceModel, ConferenceStateModel, type Participant, VeskoSDK } from '../../call-engine';

interface Sent {
  audio?: boolean;
  video?: boolean;
  screen?: boolean;
  screenAudio?: boolean;
}

/** A track that shows the drawing, painted anew often enough for an element that binds it late. */
function paint(drawing: string, width: number, height: number): MediaStreamTrack {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  const track = canvas.captureStream(2).getVideoTracks()[0] as MediaStreamTrack;
  const image = new Image();
  image.onload = async () => {
    const picture = await createImageBitmap(image, { resizeWidth: width, resizeHeight: height });
    const timer = setInterval(draw, 500);
    function draw(): void {
      if (track.readyState === 'live') context?.drawImage(picture, 0, 0);
      else clearInterval(timer);
    }
    draw();
  };
  image.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
  return track;
}

function streamOf(makeTrack: () => MediaStreamTrack) {
  type Supplier = NonNullable<Parameters<typeof VeskoSDK.createMediaStream>[1]>;
  let track: MediaStreamTrack | undefined;
  const supplier: Supplier = {
    addVideoConsumer(stream) {
      track ??= makeTrack();
      const buffer = { getTrack: () => track, isRemote: () => false };
      stream.onVideoBuffer(buffer as never);
    },
    removeVideoConsumer(stream) {
      track?.stop();
      track = undefined;
      stream.onVideoBuffer(null);
    },
  };
  return VeskoSDK.createMediaStream(null, supplier);
}

/** Stands for somebody in a media session, without a service: the pictures are painted here. */
export class SampleParticipant {
  private readonly mediaStream = streamOf(() => paint(drawPersonInRoom(drawPicture(this.login, 'user'), 0), 640, 360));
  private readonly secondaryMediaStream = streamOf(() => paint(drawSlide(0.2), 1280, 800));

  constructor(
    readonly id: string,
    readonly name: string,
    private readonly login: string,
    public sent: Sent,
  ) {}

  getId = () => this.id;
  getName = () => this.name;
  isStreamingAudio = () => Boolean(this.sent.audio);
  isStreamingVideo = () => Boolean(this.sent.video);
  isStreamingSecondaryVideo = () => Boolean(this.sent.screen);
  isStreamingSecondaryAudio = () => Boolean(this.sent.screenAudio);
  getMediaStream = () => this.mediaStream;
  getSecondaryMediaStream = () => this.secondaryMediaStream;
}

/** A running group call on the full page: the user first, then `others`, with the ids "p0", "p1" and so on. */
export function sampleCall(others: number, sent: Sent = { audio: true }, attributes: object = {}) {
  const conference = new ConferenceModel({
    _id: 'call',
    roomID: '3-team',
    typeUnion: 3,
    callType: 'regular_call',
    veskoConfId: 'media',
    userStatus: 2,
    ...attributes,
  });
  const state = new ConferenceStateModel({
    confId: 'call',
    speaker: true,
    fullScreen: true,
    isMosaicVideo: true,
    isFullVideo: false,
    maxVideoBitrate: 1_920_000,
    screenSharingParticipants: [],
    remoteControl: { status: 'NONE', isRunning: false, masterClientId: null, slaveClientId: null },
  });
  const { members } = conference;
  let count = 0;

  function join(wish: Sent = sent): SampleParticipant {
    const [login = '', name = ''] = samplePeople[count % samplePeople.length] ?? [];
    const id = `p${count++}`;
    const participant = new SampleParticipant(id, name, login, wish);
    if (count === 1) conference.onMeJoined(participant as unknown as Parameters<typeof conference.onMeJoined>[0]);
    else conference.onParticipantJoined(participant as unknown as Participant);
    members.get(id)?.set({ name, userId: login, veskoUserId: id, avatar: {} });
    return participant;
  }

  const people = Array.from({ length: others + 1 }, () => join());
  /** What somebody sends is announced, but on its way until the answered function lets it come. */
  function holdPictures(participant: SampleParticipant): () => void {
    const releases = [participant.getMediaStream(), participant.getSecondaryMediaStream()].map((stream) => {
      const supplier = stream.videoSupplier;
      stream.setVideoSupplier({ addVideoConsumer() {}, removeVideoConsumer() {} });
      return () => stream.setVideoSupplier(supplier);
    });
    return () => releases.forEach((release) => void release());
  }

  return {
    conference,
    state,
    members,
    people,
    join,
    holdPictures,
    leave: (participant: SampleParticipant) =>
      conference.onParticipantDisconnected(participant as unknown as Participant),
    /** Somebody switches something on or off. */
    send(participant: SampleParticipant, change: Sent) {
      participant.sent = { ...participant.sent, ...change };
      if ('screen' in change || 'screenAudio' in change)
        conference.onParticipantSecondaryMediaChanged(participant as unknown as Participant);
      else conference.onParticipantMediaChanged(participant as unknown as Participant);
    },
    gridOptions: { model: conference, members, state, conference: { id: 'media' } },
  };
}
