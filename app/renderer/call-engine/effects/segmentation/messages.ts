export type SegmentationRequest = { modelAddress: string } | { picture: ImageData };

/** One for each request, in their order. */
export interface SegmentationAnswer {
  mask?: ImageData;
  failure?: string;
}
