interface ModelParameters {
  kernelSize: number;
  threshold: number;
  interpolation: number;
  useSoftmax: number;
  usePadding: number;
  smoothingR: number;
  /** The size of the picture that is segmented, and of its mask. */
  processSize: { width: number; height: number };
  /** Cut the person out of the very frame that the mask was made of. */
  strict: boolean;
  /** How far, in pixels, light from a replaced background shines around the person. */
  lightWrapping: number;
}

const DEFAULTS: ModelParameters = {
  kernelSize: 0,
  threshold: 0.1,
  interpolation: 4,
  useSoftmax: 1,
  usePadding: 1,
  smoothingR: 3,
  processSize: { width: 256, height: 256 },
  strict: true,
  lightWrapping: 0,
};

/** The last three say how masks are used. The others are wishes that today's runtime doesn't know. */
export class TFLiteVirtualBackgroundModelParametersBuilder {
  private readonly values = { ...DEFAULTS };

  constructor(given: Partial<ModelParameters> = {}) {
    this.parameters = given;
  }

  get parameters(): ModelParameters {
    return { ...this.values };
  }

  set parameters(given: Partial<ModelParameters>) {
    Object.assign(this.values, given);
  }

  setKernelSize(kernelSize: number): this {
    return this.change({ kernelSize });
  }

  setThreshold(threshold: number): this {
    return this.change({ threshold });
  }

  setInterpolation(interpolation: number): this {
    return this.change({ interpolation });
  }

  setUseSoftmax(useSoftmax: number): this {
    return this.change({ useSoftmax });
  }

  setUsePadding(usePadding: number): this {
    return this.change({ usePadding });
  }

  setProcessSize(width: number, height: number): this {
    return this.change({ processSize: { width, height } });
  }

  setStrict(strict: boolean): this {
    return this.change({ strict });
  }

  setLightWrapping(lightWrapping: number): this {
    return this.change({ lightWrapping });
  }

  setSmoothingR(smoothingR: number): this {
    return this.change({ smoothingR });
  }

  private change(given: Partial<ModelParameters>): this {
    this.parameters = given;
    return this;
  }
}
