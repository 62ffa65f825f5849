import { type ReferenceValues, readColumns } from './reference-table';

const tradeSizeOrder = ['1/2', '3/4', '1', '1 1/4', '1 1/2', '2', '2 1/2', '3', '3 1/2', '4'];

const emt = readColumns(
  tradeSizeOrder,
  `
  14     12   22   35   61   84  138  241  364  476  608
  12      9   16   26   45   61  101  176  266  347  443
  10      5   10   16   28   38   63  111  167  219  279
  8       3    6    9   16   22   36   64   96  126  161
  6       2    4    7   12   16   26   46   69   91  116
  4       1    2    4    7   10   16   28   43   56   71
  3       1    1    3    6    8   13   24   36   47   60
  2       1    1    3    5    7   11   20   30   40   51
  1       1    1    1    4    5    8   15   22   29   37
  1/0     1    1    1    3    4    7   12   19   25   32
  2/0     -    1    1    2    3    6   10   16   20   26
  3/0     -    1    1    1    3    5    8   13   17   22
  4/0     -    1    1    1    2    4    7   11   14   18
  250     -    -    1    1    1    3    6    9   11   15
  300     -    -    1    1    1    3    5    7   10   13
  350     -    -    -    1    1    2    4    6    9   11
  400     -    -    -    1    1    1    4    6    8   10
  500     -    -    -    1    1    1    3    5    6    8
  600     -    -    -    1    1    1    2    4    5    6
  700     -    -    -    1    1    1    2    3    4    6
  750     -    -    -    -    1    1    1    3    4    5
  `,
);

const imc = readColumns(
  tradeSizeOrder,
  `
  14     14   24   39   68   91  149  211  326  436  562
  12     10   17   29   49   67  109  154  238  318  410
  10      6   11   18   31   42   68   97  150  200  258
  8       3    6   10   18   24   39   56   86  115  149
  6       2    4    7   13   17   28   40   62   83  107
  4       1    3    4    8   10   17   25   38   51   66
  3       1    2    4    6    9   15   21   32   43   56
  2       1    1    3    5    7   12   17   27   36   47
  1       1    1    2    4    5    9   13   20   27   35
  1/0     1    1    1    3    4    8   11   17   23   29
  2/0     1    1    1    3    4    6    9   14   19   24
  3/0     -    1    1    2    3    5    7   12   15   20
  4/0     -    1    1    1    2    4    6    9   13   17
  250     -    -    1    1    1    3    5    8   10   13
  300     -    -    1    1    1    3    4    7    9   12
  350     -    -    1    1    1    2    4    6    8   10
  400     -    -    1    1    1    2    3    5    7    9
  500     -    -    -    1    1    1    3    4    6    7
  600     -    -    -    1    1    1    2    3    5    6
  700     -    -    -    1    1    1    1    3    4    5
  750     -    -    -    1    1    1    1    3    4    5
  `,
);

const grc = readColumns(
  tradeSizeOrder,
  `
  14     13   22   36   63   85  140  200  309  412  531
  12      9   16   26   46   62  102  146  225  301  387
  10      6   10   17   29   39   64   92  142  189  244
  8       3    6    9   16   22   37   53   82  109  140
  6       2    4    7   12   16   27   38   59   79  101
  4       1    2    4    7   10   16   23   36   48   62
  3       1    1    3    6    8   14   20   31   41   53
  2       1    1    3    5    7   11   16   26   34   44
  1       1    1    1    4    5    8   12   19   25   33
  1/0     1    1    1    3    4    7   10   16   21   27
  2/0     -    1    1    2    3    6    8   13   18   23
  3/0     -    1    1    1    3    5    7   11   15   19
  4/0     -    1    1    1    2    4    6    9   12   16
  250     -    -    1    1    1    3    5    7   10   13
  300     -    -    1    1    1    3    4    6    8   11
  350     -    -    1    1    1    2    3    5    7   10
  400     -    -    1    1    1    1    3    5    7    8
  500     -    -    -    1    1    1    2    4    5    7
  600     -    -    -    1    1    1    1    3    4    6
  700     -    -    -    1    1    1    1    3    4    5
  750     -    -    -    -    1    1    1    3    4    5
  `,
);

/**
 * How many THHN/THWN conductors of one size fit in a conduit, by trade size, conduit type and wire size.
 *
 * National Electrical Code 1996, appendix C, tables C1 (EMT), C4 (IMC) and C8 (rigid, here GRC), worked out from the
 * areas of conduits and wires. Where rounding was a close call the lower number was taken, for safety: leave those.
 */
export const conduitFillTable = {
  tradeSizeOrder,
  conduitTypeOrder: ['EMT', 'IMC', 'GRC'],
  wireSizeOrder: '14 12 10 8 6 4 3 2 1 1/0 2/0 3/0 4/0 250 300 350 400 500 600 700 750'.split(' '),
  conduitFill: Object.fromEntries(
    tradeSizeOrder.map((size) => [size, { EMT: emt[size], IMC: imc[size], GRC: grc[size] }]),
  ) as ReferenceValues,
};
