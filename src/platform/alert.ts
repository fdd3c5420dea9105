let speaker: AudioContext | undefined;
let endsAt = 0;

/** Frequencies in hertz, played one after the other. */
const TONES = [880, 1174.7];
const TONE_S = 0.16;

/** Plays the short sound for a new message. Does nothing while the sound is still playing. */
export async function playAlert(): Promise<void> {
  speaker ??= new AudioContext();
  await speaker.resume();
  const now = speaker.currentTime;
  if (now < endsAt) return;
  endsAt = now + TONES.length * TONE_S;
  TONES.forEach((frequency, i) => {
    const [tone, volume] = [speaker!.createOscillator(), speaker!.createGain()];
    const from = now + i * TONE_S;
    tone.frequency.value = frequency;
    volume.gain.setValueAtTime(0.2, from);
    volume.gain.exponentialRampToValueAtTime(0.001, from + TONE_S);
    tone.connect(volume).connect(speaker!.destination);
    tone.start(from);
    tone.stop(from + TONE_S);
  });
}
