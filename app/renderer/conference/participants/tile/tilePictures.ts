interface Sending {
  sendsVideo: boolean;
  sendsScreen: boolean;
}

/** Which of a member's pictures its tile shows. The main area has the screen if there is one, and the tile the other. */
export function tilePictures({ sendsVideo, sendsScreen }: Sending, isInMainArea: boolean) {
  return {
    camera: sendsVideo && sendsScreen === isInMainArea,
    screen: sendsScreen && !isInMainArea,
  };
}
