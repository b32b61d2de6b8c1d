/*
 * Answers the page's messages inside a worker: a model address loads the model, a picture yields
 * its mask. Pictures are scaled to the model's size, run, refined and scaled back. Loading has to
 * be done before the first picture. Answers carry no number, and the page gives each to its oldest
 * waiting request, so requests must not overlap. `refiner` remembers earlier frames, so the
 * pictures should come from one camera.
 */
import { type CompiledModel, loadAndCompile, loadLiteRt, supportsFeature, Tensor } from '@litertjs/core';
import compatibleBinary from '@litertjs/core/wasm/litert_wasm_compat_internal.wasm?url';
import fastBinary from '@litertjs/core/wasm/litert_wasm_internal.wasm?url';
import { MaskRefiner } from './MaskRefiner';
import type { SegmentationAnswer, SegmentationRequest } from './messages';
import { PictureScaler } from './PictureScaler';

const WIDTH = 256;
const HEIGHT = 144;

const scaler = new PictureScaler();
const refiner = new MaskRefiner(WIDTH, HEIGHT);
let model: CompiledModel | undefined;

async function loadModel(address: string): Promise<void> {
  const isFast = await supportsFeature('relaxedSimd');
  const { default: createModule } = isFast
    ? await import('@litertjs/core/wasm/litert_wasm_internal.js')
    : await import('@litertjs/core/wasm/litert_wasm_compat_internal.js');
  // Script and binary belong together, so both follow `isFast`.
  const binary = new URL(isFast ? fastBinary : compatibleBinary, location.href).href;
  // The runtime's remarks on accelerators that are missing are no failures, and would fill the log.
  console.warn = () => {};
  Object.assign(globalThis, {
    ModuleFactory: createModule,
    Module: { locateFile: () => binary, stderr: () => {} },
    // The runtime would load the script above itself, in a way that a module's worker refuses.
    importScripts: () => {},
  });
  await loadLiteRt('.js');
  model = await loadAndCompile(address, { accelerator: 'wasm' });
}

async function segment(picture: ImageData): Promise<ImageData> {
  if (!model) throw new Error('The model is missing');
  // A 640 × 360 frame that the page squeezed into 256 × 256 gets its proportions back at 256 ×
  // 144.
  const input = new Tensor(colorsOf(scaler.scale(picture, WIDTH, HEIGHT)), [1, HEIGHT, WIDTH, 3]);
  const outputs = await model.run(input);
  try {
    const confidences = (await outputs[0]?.data()) as Float32Array;
    return scaler.scale(refiner.refine(confidences), picture.width, picture.height);
  } finally {
    // Tensors hold runtime memory that has to be freed by hand, also when refining fails.
    for (const tensor of [input, ...outputs]) tensor.delete();
  }
}

/** Red, green and blue from 0 to 1. */
function colorsOf({ data }: ImageData): Float32Array {
  const colors = new Float32Array((data.length / 4) * 3);
  for (let index = 0; index < colors.length; index++) {
    // Skips alpha: index 2 reads byte 2, index 3 reads byte 4, the next pixel's red.
    colors[index] = (data[index + Math.floor(index / 3)] as number) / 255;
  }
  return colors;
}

async function answer(request: SegmentationRequest): Promise<SegmentationAnswer> {
  try {
    if ('picture' in request) return { mask: await segment(request.picture) };
    await loadModel(request.modelAddress);
    return {};
  } catch (error) {
    // Failures travel as text, since a request without an answer would leave the page waiting.
    return { failure: String(error) };
  }
}

addEventListener('message', async ({ data }) => postMessage(await answer(data)));
