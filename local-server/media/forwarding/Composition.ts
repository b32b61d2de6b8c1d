/*
 * Builds, for each viewer, one sound and one picture out of what the others in a conference send.
 * The sources are made once per viewer and kept, so asking again gives the same ones. Their
 * producers start when somebody listens; the picture's then follows the conference's changes and
 * moves its relay from camera to camera.
 */
import type { MediaParticipant, StreamName } from '../MediaParticipant';
import { type MediaKind, type Producer, relayOf, Source } from './Source';
import { soundMix } from './soundMix';

interface Attendance {
  online(): MediaParticipant[];
  watch(follow: () => void): () => void;
}

/** The stream "conference", which differs for each viewer: all sound but his own, and the first other camera. */
export class Composition {
  private readonly byViewer = new WeakMap<MediaParticipant, Record<MediaKind, Source>>();

  constructor(private readonly conference: Attendance) {}

  sourcesFor(viewer: MediaParticipant): Record<MediaKind, Source> {
    const known = this.byViewer.get(viewer);
    if (known) return known;
    const sources = { audio: new Source(), video: new Source() };
    // The senders are passed as a function, so each call reads who is online and sending at that
    // moment.
    sources.audio.setProducer(
      soundMix(() => [
        ...this.sentToward(viewer, 'primary', 'audio'),
        ...this.sentToward(viewer, 'secondary', 'audio'),
      ]),
    );
    sources.video.setProducer(this.firstOtherCamera(viewer));
    this.byViewer.set(viewer, sources);
    return sources;
  }

  private sentToward(viewer: MediaParticipant, stream: StreamName, kind: MediaKind): Source[] {
    const senders = this.conference.online().filter((other) => other !== viewer && other.sending[stream][kind]);
    return senders.map(({ sources }) => sources[stream][kind]);
  }

  private firstOtherCamera(viewer: MediaParticipant): Producer {
    return (picture) => {
      let shown: Source | undefined;
      let stopRelay: (() => void) | undefined;
      // The first call comes at once and starts the relay. Later calls come for any change, even a
      // new name, so an unchanged camera must return early. The old layers are cleared before the
      // new relay starts; otherwise chooseLayer could still pick one from the former camera.
      const stopWatching = this.conference.watch(() => {
        const [camera] = this.sentToward(viewer, 'primary', 'video');
        if (camera === shown) return;
        stopRelay?.();
        picture.layers.clear();
        shown = camera;
        stopRelay = camera && relayOf(camera)(picture);
      });
      // Both must stop: a watcher left behind would start a new relay at the next change of
      // camera.
      return () => {
        stopWatching();
        stopRelay?.();
      };
    };
  }
}
