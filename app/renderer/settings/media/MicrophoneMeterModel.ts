import Backbone from 'backbone';
import { log } from '../../core/logging';

const BUFFER_FRAMES = 1024;

interface MeterAttributes {
  context: AudioContext;
  /** From "0.00" for silence to "1.00", anew for each buffer. */
  value: string;
  stream?: MediaStream;
}

/** The level of one microphone at a time. It owns the stream that it is given, and stops it. */
export class MicrophoneMeterModel extends Backbone.Model<MeterAttributes> {
  declare private script: ScriptProcessorNode;
  declare private mic?: MediaStreamAudioSourceNode;

  initialize(): void {
    const context = new AudioContext();
    this.script = context.createScriptProcessor(BUFFER_FRAMES, 1, 1);
    this.script.onaudioprocess = ({ inputBuffer }) => this.set({ value: levelOf(inputBuffer.getChannelData(0)) });
    this.set({ context, value: '0.00' });
  }

  async connectToSource(stream: MediaStream): Promise<void> {
    this.disconnect();
    this.set({ stream });
    const context = this.get('context') as AudioContext;
    try {
      this.mic = context.createMediaStreamSource(stream);
      this.mic.connect(this.script);
      this.script.connect(context.destination);
      await context.resume();
    } catch (error) {
      log.error('The microphone cannot be metered', error);
      throw error;
    }
  }

  disconnect(): void {
    this.mic?.disconnect();
    this.mic = undefined;
    this.script.disconnect();
    for (const track of this.get('stream')?.getTracks() ?? []) track.stop();
    this.set({ stream: undefined, value: '0.00' });
    // Nothing is left to hear. A closed context refuses.
    void this.get('context')
      ?.suspend()
      .catch(() => {});
  }

  /** For good. */
  close(): void {
    this.disconnect();
    this.script.onaudioprocess = null;
    void this.get('context')?.close();
  }
}

function levelOf(samples: Float32Array): string {
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  return Math.sqrt(sum / samples.length).toFixed(2);
}
