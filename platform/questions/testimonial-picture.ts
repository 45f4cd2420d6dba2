import { createCanvas, SKRSContext2D } from '@napi-rs/canvas';

interface TestimonialPicture {
  text: string;
  nickname?: string;
  doctor: string;
  code?: string;
}

const SIDE = 1080;
const MARGIN = 110;
const FONT = 'sans-serif';

function linesOf(context: SKRSContext2D, text: string): string[] {
  return text.split('\n').flatMap((paragraph) =>
    paragraph.split(/\s+/).reduce<string[]>(
      (lines, word) => {
        const longer = [lines.at(-1), word].filter(Boolean).join(' ');
        const fits = context.measureText(longer).width <= SIDE - 2 * MARGIN;
        return fits ? [...lines.slice(0, -1), longer] : [...lines, word];
      },
      [''],
    ),
  );
}

export async function drawTestimonial({ text, nickname, doctor, code }: TestimonialPicture): Promise<Buffer> {
  const canvas = createCanvas(SIDE, SIDE);
  const context = canvas.getContext('2d');
  context.fillStyle = '#0b7285';
  context.fillRect(0, 0, SIDE, SIDE);
  context.fillStyle = '#fff';
  context.beginPath();
  context.roundRect(50, 50, SIDE - 100, SIDE - 100, 40);
  context.fill();

  const write = (line: string, size: number, y: number, colour: string) => {
    context.font = `${size}px ${FONT}`;
    context.fillStyle = colour;
    context.fillText(line, MARGIN, y);
  };
  let size = 80;
  let lines: string[];
  do {
    size -= 4;
    context.font = `${size}px ${FONT}`;
    lines = linesOf(context, text);
  } while (size > 20 && lines.length * size * 1.4 > 600);
  const top = 150 + (600 - lines.length * size * 1.4) / 2;
  lines.forEach((line, index) => write(line, size, top + size + index * size * 1.4, '#1f2d3a'));
  if (nickname) write(`— ${nickname}`, 36, 840, '#566572');
  write(doctor, 44, 920, '#0b7285');
  write(code ? `Kelvora · cod de reducere ${code}` : 'Kelvora', 32, 975, '#566572');
  return canvas.encode('png');
}
