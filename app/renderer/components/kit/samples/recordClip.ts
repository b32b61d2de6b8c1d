/**
 * Paints a canvas in changing theme colours while a recorder captures it, until three non-empty
 * chunks exist, then joins the data into one video.
 */
const CHUNK_MS = 100;
const CHUNKS = 3;

/** The address of a short video of 320 x 180 pixels, recorded from a canvas on the spot. */
export async function recordClip(): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 });
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D;
  const theme = getComputedStyle(document.documentElement);
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' });
  const chunks: Blob[] = [];
  recorder.ondataavailable = ({ data }) => data.size > 0 && chunks.push(data);
  recorder.start(CHUNK_MS);
  for (let frame = 0; chunks.length < CHUNKS; frame++) {
    pen.fillStyle = theme.getPropertyValue(`--contact-avatar-icon-${(frame % 18) + 1}`);
    pen.fillRect(0, 0, canvas.width, canvas.height);
    // The pause lets the recorder deliver its chunks; without it the loop would never see their
    // number grow.
    await new Promise(requestAnimationFrame);
  }
  recorder.stop();
  // The last data arrives before the stop event, so the blob is built only after it.
  await new Promise((stopped) => recorder.addEventListener('stop', stopped));
  return URL.createObjectURL(new Blob(chunks));
}
