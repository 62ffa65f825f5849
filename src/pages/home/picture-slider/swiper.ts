import Swiper from 'swiper';
import { Autoplay } from 'swiper/modules';

/** Lets the slides follow the finger and, at every interval, move on by themselves. */
export function startSwiper(element: HTMLElement, interval: number, shown: (slide: number) => void): () => void {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  const swiper = new Swiper(element, {
    modules: [Autoplay],
    loop: true,
    autoplay: isStill ? false : { delay: interval, disableOnInteraction: false },
    on: { realIndexChange: ({ realIndex }) => shown(realIndex) },
  });
  return () => swiper.destroy();
}
