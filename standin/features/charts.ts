/*
 * Draws a price chart as a PNG, with prices computed from the day number instead of being looked
 * up. The route checks the query, drawChart turns each pixel column into a time and a price, and
 * Picture collects the pixels and encodes them. There is no randomness and no shared state, so
 * overlapping charts agree on the days they share.
 */
import { crc32, deflateSync } from 'node:zlib';
import type { FastifyInstance } from 'fastify';
import { Refusal } from '../errors';

interface Metal {
  /** Price about which the market moves, and how far it moves. */
  price: number;
  swing: number;
  /**
   * Decimals in the price labels on the axis.
   */
  digits: number;
  color: number[];
}

const metals: Record<string, Metal> = {
  HG1: { price: 4.52, swing: 0.32, digits: 2, color: [200, 106, 46] },
  lmahds03: { price: 2580, swing: 140, digits: 0, color: [70, 100, 128] },
};

/** The commodity price chart image service: one metal's price from day `d1` to day `d2`. */
export default function (app: FastifyInstance): void {
  app.get<{ Querystring: Record<string, string> }>('/charts/embed.png', async ({ query }, reply) => {
    const metal = metals[query['s']];
    const [from, to] = [dayNumber(query['d1']), dayNumber(query['d2'])];
    const [width, height] = [Number(query['w']), Number(query['h'])];
    // The lower limit leaves room for the plot between its margins. The upper one caps the pixel
    // buffer at about 48 MB.
    const drawable = [width, height].every((side) => Number.isInteger(side) && side >= 100 && side <= 4000);
    // A date that can't be read is NaN, and the negated comparison refuses that as well as a
    // reversed or empty range.
    if (!metal || !(from < to) || !drawable) throw new Refusal(400, 'BAD_REQUEST', 'No such chart');
    return reply.type('image/png').send(drawChart(metal, from, to, width, height));
  });
}

function dayNumber(text = ''): number {
  // Dates without a time are read as UTC, so the result is a whole number: 19700111 gives 10.
  // Missing text gives NaN.
  return Date.parse(text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')) / 86_400_000;
}

/** The closing price, the same in every chart of that day. */
function closingPrice(day: number, { price, swing }: Metal): number {
  // The fraction left of a large sine jumps about from day to day but is fixed for any one day.
  const chance = Math.abs(Math.sin(day * 127.1) * 43758) % 1;
  // The three parts add up to at most 0.9 of the swing, so the curve stays inside the axis, which
  // spans the full swing. For HG1 that is 4.232 to 4.808 on an axis from 4.20 to 4.84.
  return price + swing * (0.5 * Math.sin(day / 11) + 0.2 * Math.sin(day / 3.3) + 0.4 * (chance - 0.5));
}

function priceOn(time: number, metal: Metal): number {
  const day = Math.floor(time);
  const [before, after] = [closingPrice(day, metal), closingPrice(day + 1, metal)];
  // A straight line joins two closing prices, so a time of 10.25 lies a quarter of the way from
  // day 10 to day 11.
  return before + (after - before) * (time - day);
}

function drawChart(metal: Metal, from: number, to: number, width: number, height: number): Buffer {
  const picture = new Picture(width, height);
  const plot = { left: 8, right: width - 56, top: 12, bottom: height - 28 };
  const [low, high] = [metal.price - metal.swing, metal.price + metal.swing];
  // Rows count downwards, so the low price lands on the bottom edge.
  const heightOf = (price: number) => plot.bottom - ((price - low) / (high - low)) * (plot.bottom - plot.top);

  for (let line = 0; line <= 4; line++) {
    const price = low + ((high - low) * line) / 4;
    const y = Math.round(heightOf(price));
    for (let x = plot.left; x < plot.right; x++) picture.mix(x, y, [120, 135, 150], 0.3);
    picture.write(price.toFixed(metal.digits), plot.right + 8, y - 5);
  }
  // The dates stand at the start and at each quarter after it, with none at the end. A range of 8
  // days is marked at days 0, 2, 4 and 6.
  for (let mark = 0; mark < 4; mark++) {
    const day = new Date((from + ((to - from) * mark) / 4) * 86_400_000);
    const x = plot.left + ((plot.right - plot.left) * mark) / 4;
    picture.write(`${day.getUTCMonth() + 1}/${day.getUTCDate()}`, Math.round(x), plot.bottom + 12);
  }
  const curve = (x: number) =>
    heightOf(priceOn(from + ((x - plot.left) / (plot.right - plot.left)) * (to - from), metal));
  for (let x = plot.left; x < plot.right; x++) {
    // Dividing by this turns the vertical distance into roughly the distance across the line, so
    // steep stretches don't look thicker.
    const steepness = Math.hypot(1, curve(x + 1) - curve(x));
    for (let y = plot.top; y < plot.bottom; y++) {
      const distance = (y - curve(x)) / steepness;
      // The line is solid up to a distance of 1 and fades out at 2, so 1.5 gives half strength.
      // Below the curve a tint of 0.12 remains.
      picture.mix(x, y, metal.color, Math.max(distance > 0 ? 0.12 : 0, Math.min(1, 2 - Math.abs(distance))));
    }
  }
  return picture.png();
}

/** Each sign is five rows of three dots, one octal digit a row. */
const signs: Record<string, string> = {
  0: '75557',
  1: '26227',
  2: '71747',
  3: '71717',
  4: '55711',
  5: '74717',
  6: '74757',
  7: '71122',
  8: '75757',
  9: '75717',
  '.': '00002',
  '/': '11244',
};

class Picture {
  private readonly rows: Buffer;

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {
    // A row takes three bytes a pixel plus one for its filter, so 100 pixels need 301 bytes. The
    // fill of 255 makes the picture white.
    this.rows = Buffer.alloc((width * 3 + 1) * height, 255);
    for (let y = 0; y < height; y++) this.rows[y * (width * 3 + 1)] = 0; // each row begins with its filter: none
  }

  mix(x: number, y: number, color: number[], part: number): void {
    if (part <= 0 || x < 0 || x >= this.width || y < 0 || y >= this.height) return;
    const at = y * (this.width * 3 + 1) + 1 + x * 3;
    // Moves each channel part of the way to the color: 255 mixed with 120 at 0.3 gives 215, and a
    // part of 1 replaces it.
    color.forEach((value, i) => (this.rows[at + i] += Math.round((value - this.rows[at + i]) * part)));
  }

  write(text: string, left: number, top: number): void {
    [...text].forEach((sign, place) => {
      // Each dot of a sign is drawn two pixels wide and high, so a sign fills 6 by 10 pixels, and
      // the step of 8 leaves a gap of 2.
      for (let dot = 0; dot < 60; dot++) {
        const [x, y] = [dot % 6, Math.floor(dot / 6)];
        // The octal digit holds a row's three dots, leftmost in the highest bit: 2 lights just the
        // middle one. Only characters listed in signs can be written.
        const lit = (Number(signs[sign][y >> 1]) >> (2 - (x >> 1))) & 1;
        if (lit) this.mix(left + place * 8 + x, top + y, [70, 84, 98], 1);
      }
    });
  }

  png(): Buffer {
    const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]); // eight bits each of red, green and blue
    header.writeUInt32BE(this.width, 0);
    header.writeUInt32BE(this.height, 4);
    const chunk = (type: string, data: Buffer) => {
      // The length covers the data alone, while the checksum covers the type as well.
      const [length, check, body] = [Buffer.alloc(4), Buffer.alloc(4), Buffer.concat([Buffer.from(type), data])];
      length.writeUInt32BE(data.length);
      check.writeUInt32BE(crc32(body));
      return Buffer.concat([length, body, check]);
    };
    return Buffer.concat([
      Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
      chunk('IHDR', header),
      chunk('IDAT', deflateSync(this.rows)),
      chunk('IEND', Buffer.alloc(0)),
    ]);
  }
}
