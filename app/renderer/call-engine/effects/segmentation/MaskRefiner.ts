/** Below the first the model sees background, above the second the person; between them lies the soft edge. */
const EDGE_FROM = 0.55;
const EDGE_TO = 0.95;
/** How much of a changed confidence counts at once. Small changes are the model's doubt, and would flicker. */
const LEAST_WEIGHT = 0.35;
const WEIGHT_PER_CHANGE = 2.5;

/** Turns the model's confidences into masks whose edges are soft and steady. */
export class MaskRefiner {
  private steady: Float32Array | null = null;

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {}

  refine(confidences: Float32Array): ImageData {
    const { width, height } = this;
    this.steady = this.steady ? follow(this.steady, confidences) : confidences;
    // The model's pixels are larger than the camera's and would show as steps.
    const soft = averageNeighbours(averageNeighbours(this.steady, width, 1), height, width);
    const mask = new ImageData(width, height);
    mask.data.fill(255);
    for (const [index, confidence] of soft.entries()) mask.data[index * 4 + 3] = 255 * opacityOf(confidence);
    return mask;
  }
}

function follow(steady: Float32Array, confidences: Float32Array): Float32Array {
  return steady.map((value, index) => {
    const change = (confidences[index] as number) - value;
    return value + change * Math.min(1, LEAST_WEIGHT + WEIGHT_PER_CHANGE * Math.abs(change));
  });
}

/** At the picture's edge a value stands in for its missing neighbour: the person must not fade there. */
function averageNeighbours(values: Float32Array, length: number, stride: number): Float32Array {
  return values.map((value, index) => {
    const position = Math.floor(index / stride) % length;
    const before = position > 0 ? (values[index - stride] as number) : value;
    const after = position < length - 1 ? (values[index + stride] as number) : value;
    return (before + value + after) / 3;
  });
}

function opacityOf(confidence: number): number {
  const share = Math.min(1, Math.max(0, (confidence - EDGE_FROM) / (EDGE_TO - EDGE_FROM)));
  return share * share * (3 - 2 * share);
}
